#pragma once

#include "engine/text/input_validation.h"
#include "runtime/ref.h"

namespace Pellory {

/// Changes the letters of a crew's tag to capitals. Input fields select it with `validator="validator:tag"`.
class RichTextTagInputValidator : public InputValidator {
public:
    char32_t Validate(std::u16string_view text, int position, char32_t character) override;
};

/// Rejects characters that the game's configuration doesn't allow in the names of players. Input fields select it with
/// `validator="validator:username"`.
class RichTextUsernameInputValidator : public InputValidator {
public:
    char32_t Validate(std::u16string_view text, int position, char32_t character) override;
};

/// Returns the validator with this name, which must be "tag" or "username". Throws `KeyNotFoundError` for any other
/// name.
Ref<InputValidator> LoadInputValidator(const std::string& name);

} // namespace Pellory
