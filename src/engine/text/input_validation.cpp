/*
 * Checks a single character against the text that it would be inserted into. `ValidateCharacter`
 * puts the text and the two neighbours of the position into an `Insertion`, and the function for
 * the rule decides from these alone. Whether the text is complete doesn't matter, so a lone "-"
 * passes as the beginning of a number.
 */
#include "engine/text/input_validation.h"

#include "runtime/unicode.h"

#include <unicode/uchar.h>

namespace Engine {
namespace {

/// The result for a character that must not be inserted.
constexpr char32_t rejected = 0;

struct Insertion {
    bool TextHas(char16_t unit) const { return text.find(unit) != text.npos; }
    bool IsBeside(char16_t unit) const { return before == unit || after == unit; }

    // The text before the insertion, so it doesn't contain `character` yet.
    std::u16string_view text;
    /// The characters before and after the inserted one. They are 0 at the start and the end of the text.
    char16_t before;
    char16_t after;
    char32_t character;
};

bool IsAsciiDigit(char32_t character) {
    return character >= '0' && character <= '9';
}

// Limited to ASCII, so a letter such as "é" doesn't count.
bool IsAlphanumeric(char32_t character) {
    return IsAsciiDigit(character) || (character < 0x80 && IsLetter(character));
}

bool FitsNumber(const Insertion& insertion, bool allowsPoint) {
    // Nothing may be put before a minus sign. In "-5", both a digit and a second sign are rejected
    // at position 0.
    if (insertion.after == '-')
        return false;
    if (insertion.character == '-')
        return !insertion.before;
    return IsAsciiDigit(insertion.character) || (insertion.character == '.' && allowsPoint && !insertion.TextHas('.'));
}

bool FitsEmailAddress(const Insertion& insertion) {
    constexpr std::u32string_view specials = U"!#$%&'*+-/=?^_`{|}~";
    if (insertion.character == '@')
        return !insertion.TextHas('@');
    if (insertion.character == '.')
        return !insertion.IsBeside('.');
    return IsAlphanumeric(insertion.character) || specials.find(insertion.character) != specials.npos;
}

/// Returns the character to insert into a name, or `rejected`.
char32_t CapitalizeForName(const Insertion& insertion) {
    const char32_t character = insertion.character;
    if (IsLetter(character)) {
        // Other letters become lowercase, except after an apostrophe, where the case stays as
        // typed. Both "O'B" and "O'b" can be entered.
        if (!insertion.before || insertion.before == ' ')
            return u_toupper(character);
        return insertion.before == '\'' ? character : u_tolower(character);
    }
    // A second apostrophe is rejected, and so is a separator next to another one. In "Al B", a
    // space fits neither at position 2 nor at 3.
    const bool isSeparator = character == ' ' || (character == '\'' && !insertion.TextHas('\''));
    return isSeparator && !insertion.IsBeside(' ') && !insertion.IsBeside('\'') ? character : rejected;
}

} // namespace

char32_t ValidateCharacter(CharacterValidation rule, std::u16string_view text, int position, char32_t character) {
    // Indices outside of the text give 0. For "12" and position 0, `before` is 0 and `after` is
    // '1'.
    const auto unitAt = [&](int index) { return index >= 0 && index < std::ssize(text) ? text[index] : u'\0'; };
    const Insertion insertion{text, unitAt(position - 1), unitAt(position), character};
    switch (rule) {
    case CharacterValidation::None: break;
    case CharacterValidation::Integer: return FitsNumber(insertion, /*allowsPoint=*/false) ? character : rejected;
    case CharacterValidation::Decimal: return FitsNumber(insertion, /*allowsPoint=*/true) ? character : rejected;
    case CharacterValidation::Alphanumeric: return IsAlphanumeric(character) ? character : rejected;
    case CharacterValidation::Name: return CapitalizeForName(insertion);
    case CharacterValidation::EmailAddress: return FitsEmailAddress(insertion) ? character : rejected;
    }
    return character;
}

} // namespace Engine
