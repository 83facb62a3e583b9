#pragma once

#include "runtime/enum_names.h"
#include "runtime/object.h"

namespace Engine {

/// Decides, character by character, what an input field takes.
class InputValidator : public Object {
public:
    /// The character to put into `text` at `position`: the one offered, another, or 0 for none.
    virtual char32_t Validate(std::u16string_view text, int position, char32_t character) = 0;
};

NAMED_ENUM(CharacterValidation, None, Integer, Decimal, Alphanumeric, Name, EmailAddress);

/// Answers as an `InputValidator` does, by one of the usual rules.
char32_t ValidateCharacter(CharacterValidation rule, std::u16string_view text, int position, char32_t character);

} // namespace Engine
