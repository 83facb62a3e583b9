#pragma once

#include "engine/text/input_validation.h"
#include "runtime/ref.h"

namespace Pellory {

/// Turns a group's tag into capitals: `validator="validator:tag"`.
class RichTextTagInputValidator : public InputValidator {
public:
    char32_t Validate(std::u16string_view text, int position, char32_t character) override;
};

/// Refuses what the game's configuration does not allow in a name: `validator="validator:username"`.
class RichTextUsernameInputValidator : public InputValidator {
public:
    char32_t Validate(std::u16string_view text, int position, char32_t character) override;
};

/// Throws `KeyNotFoundError` for a name other than those above.
Ref<InputValidator> LoadInputValidator(const std::string& name);

} // namespace Pellory
