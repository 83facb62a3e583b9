#pragma once

#include "runtime/namespaces.h"

#include <cstdint>
#include <string>
#include <string_view>

// Text is UTF-8, but limits, carets and stored hashes count UTF-16 units, as the server does.
// Everything here accepts broken text and reads each broken sequence as U+FFFD.

namespace Engine {

inline constexpr char32_t replacementCharacter = 0xFFFD;

constexpr bool IsHighSurrogate(char32_t unit) {
    return unit >= 0xD800 && unit <= 0xDBFF;
}

constexpr bool IsLowSurrogate(char32_t unit) {
    return unit >= 0xDC00 && unit <= 0xDFFF;
}

/// The character that begins at byte `position`, which then moves past it.
char32_t NextCodePoint(std::string_view text, size_t& position);
void AppendUtf8(std::string& text, char32_t codePoint);

bool IsValidUtf8(std::string_view text);
std::string SanitizeUtf8(std::string_view text);

std::u16string ToUtf16(std::string_view text);
std::string FromUtf16(std::u16string_view units);

int Utf16Length(std::string_view text);

/// The byte at which UTF-16 unit `index` lies, clamped to the text. Inside a pair, the pair's start.
size_t Utf16ToByteOffset(std::string_view text, int index);

/// Up to `count` units from `start`, clamped to the text. Never yields half a pair.
std::string Utf16Substring(std::string_view text, int start, int count = INT32_MAX);

bool IsWhiteSpace(char32_t codePoint);
bool IsLetter(char32_t codePoint);
bool IsDigit(char32_t codePoint);

} // namespace Engine
