/*
 * Converts between UTF-8, UTF-16 and single characters, and classifies characters with ICU. Most
 * functions read through `ReadAndAdvance` and write UTF-8 through `AppendUtf8`. Both put U+FFFD in
 * place of what is invalid, so the conversions need no way to report an error. `IsValidUtf8` calls
 * `Decode` directly, because it must distinguish an error from a real U+FFFD.
 */
#include "runtime/unicode.h"

#include <unicode/uchar.h>
#include <unicode/utf16.h>
#include <unicode/utf8.h>

#include <algorithm>

namespace Engine {
namespace {

/// Returns the next character and moves `position` past it. Returns a negative number for an invalid sequence.
UChar32 Decode(std::string_view text, size_t& position) {
    const auto* bytes = reinterpret_cast<const uint8_t*>(text.data());
    UChar32 codePoint = 0;
    // Moves past at least one byte even if the sequence is invalid, so the loops in this file come
    // to an end. `position` must be less than the size of the text.
    U8_NEXT(bytes, position, text.size(), codePoint);
    return codePoint;
}

} // namespace

char32_t ReadAndAdvance(std::string_view text, size_t& position) {
    const UChar32 codePoint = Decode(text, position);
    return codePoint < 0 ? replacementCharacter : static_cast<char32_t>(codePoint);
}

void AppendUtf8(std::string& text, char32_t codePoint) {
    // The macro below doesn't check its input. UTF-8 has no valid form for surrogates or for
    // numbers above 0x10FFFF.
    if (codePoint > 0x10FFFF || U_IS_SURROGATE(codePoint))
        codePoint = replacementCharacter;
    char bytes[U8_MAX_LENGTH];
    size_t length = 0;
    U8_APPEND_UNSAFE(bytes, length, codePoint);
    text.append(bytes, length);
}

bool IsValidUtf8(std::string_view text) {
    for (size_t position = 0; position < text.size();) {
        if (Decode(text, position) < 0)
            return false;
    }
    return true;
}

std::string SanitizeUtf8(std::string_view text) {
    std::string result;
    result.reserve(text.size());
    for (size_t position = 0; position < text.size();)
        AppendUtf8(result, ReadAndAdvance(text, position));
    return result;
}

std::u16string ToUtf16(std::string_view text) {
    std::u16string units;
    // This is enough, because no character has more units in UTF-16 than bytes in UTF-8.
    units.reserve(text.size());
    for (size_t position = 0; position < text.size();) {
        const char32_t codePoint = ReadAndAdvance(text, position);
        // Characters above U+FFFF need two units. U+1F600 becomes 0xD83D and 0xDE00.
        if (U_IS_BMP(codePoint))
            units += static_cast<char16_t>(codePoint);
        else
            units += {U16_LEAD(codePoint), U16_TRAIL(codePoint)};
    }
    return units;
}

std::string FromUtf16(std::u16string_view units) {
    std::string text;
    text.reserve(units.size());
    for (size_t position = 0; position < units.size();) {
        UChar32 codePoint = 0;
        // A surrogate without its partner comes out unchanged, and `AppendUtf8` then replaces it.
        U16_NEXT(units, position, units.size(), codePoint);
        AppendUtf8(text, static_cast<char32_t>(codePoint));
    }
    return text;
}

int Utf16Length(std::string_view text) {
    int length = 0;
    for (size_t position = 0; position < text.size();)
        length += U16_LENGTH(ReadAndAdvance(text, position));
    return length;
}

size_t Utf16ToByteOffset(std::string_view text, int index) {
    size_t offset = 0;
    int remainingUnits = index;
    // A negative index skips the loop and gives 0. If a character with two units follows "a",
    // index 2 leaves 1 unit after the "a" and -1 after the pair, so the result stays at 1.
    for (size_t next = 0; remainingUnits > 0 && next < text.size();) {
        const char32_t character = ReadAndAdvance(text, next);
        remainingUnits -= U16_LENGTH(character);
        // If the index is in the middle of a character with two units, the result is the start of this character.
        const bool isInsideCharacter = remainingUnits < 0;
        if (!isInsideCharacter)
            offset = next;
    }
    return offset;
}

std::string Utf16Substring(std::string_view text, int start, int count) {
    // The start is converted first, and `count` is then measured from there. If `start` is inside
    // a pair, the result begins with the whole pair.
    const std::string_view rest = text.substr(Utf16ToByteOffset(text, start));
    return std::string(rest.substr(0, Utf16ToByteOffset(rest, count)));
}

bool IsWhiteSpace(char32_t codePoint) {
    return u_isUWhiteSpace(static_cast<UChar32>(codePoint));
}

bool IsLetter(char32_t codePoint) {
    return u_isalpha(static_cast<UChar32>(codePoint));
}

bool IsDigit(char32_t codePoint) {
    // True for decimal digits of all scripts, not only for "0" to "9".
    return u_isdigit(static_cast<UChar32>(codePoint));
}

} // namespace Engine
