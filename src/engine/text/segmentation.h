#pragma once

#include "runtime/namespaces.h"

#include <string_view>
#include <vector>

// Where UTF-16 text may be divided. Main thread only.

namespace Engine {

/// The index after the grapheme, which a reader sees as one character, that holds the unit at `index`.
/// At most the text's length.
int GraphemeEnd(std::u16string_view units, int index);
/// The index at which that grapheme starts. An index outside the text gives the nearer end.
int GraphemeStart(std::u16string_view units, int index);

/// All graphemes, in order.
std::vector<std::u16string_view> SplitGraphemes(std::u16string_view units);

/// For each unit, whether a wrapped line may start with it.
std::vector<bool> FindLineBreaks(std::u16string_view units);

char32_t FirstCodePoint(std::u16string_view units);

/// Whether a grapheme is meant as a colour picture even where a font has it as a letter.
bool AsksForEmojiPicture(std::u16string_view grapheme);

/// Whether it only guides the layout, like a soft hyphen or a word joiner.
bool IsInvisible(char32_t codePoint);

/// A number for its writing system; 0 for what all of them share, such as spaces and digits.
int ScriptOf(char32_t codePoint);

} // namespace Engine
