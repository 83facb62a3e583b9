#pragma once

#include "runtime/enum_names.h"
#include "runtime/object.h"

namespace Engine {

/// Decides which characters an input field accepts.
class InputValidator : public Object {
public:
    /// Returns the character to insert into `text` at `position`. This can be `character`, a replacement for it, or 0
    /// to reject it.
    virtual char32_t Validate(std::u16string_view text, int position, char32_t character) = 0;
};

NAMED_ENUM(CharacterValidation, None, Integer, Decimal, Alphanumeric, Name, EmailAddress);

/// Checks a character with one of the standard rules. Returns the character to insert, or 0 to reject it.
char32_t ValidateCharacter(CharacterValidation rule, std::u16string_view text, int position, char32_t character);

} // namespace Engine
