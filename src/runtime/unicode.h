#pragma once

#include "runtime/namespaces.h"

#include <cstdint>
#include <string>
#include <string_view>

// Functions for text in UTF-8. Some of them count in UTF-16 units, because the server does so for length limits. Caret
// positions and stored hashes are based on these units, too. An invalid sequence is read as the character U+FFFD.

namespace Engine {

inline constexpr char32_t replacementCharacter = 0xFFFD;

constexpr bool IsHighSurrogate(char32_t unit) {
    return unit >= 0xD800 && unit <= 0xDBFF;
}

constexpr bool IsLowSurrogate(char32_t unit) {
    return unit >= 0xDC00 && unit <= 0xDFFF;
}

/// Returns the character that begins at byte `position`, and moves `position` past it.
char32_t ReadAndAdvance(std::string_view text, size_t& position);
void AppendUtf8(std::string& text, char32_t codePoint);

bool IsValidUtf8(std::string_view text);
std::string SanitizeUtf8(std::string_view text);

std::u16string ToUtf16(std::string_view text);
std::string FromUtf16(std::u16string_view units);

int Utf16Length(std::string_view text);

/// Converts an index in UTF-16 units to an index in bytes. An index outside the text becomes the start or end of the
/// text. An index inside a surrogate pair becomes the start of that pair.
size_t Utf16ToByteOffset(std::string_view text, int index);

/// Returns up to `count` UTF-16 units, beginning at `start`. Returns fewer at the end of the text, or if the last unit
/// would be half of a surrogate pair.
std::string Utf16Substring(std::string_view text, int start, int count = INT32_MAX);

bool IsWhiteSpace(char32_t codePoint);
bool IsLetter(char32_t codePoint);
bool IsDigit(char32_t codePoint);

} // namespace Engine
