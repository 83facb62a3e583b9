#pragma once

#include "runtime/namespaces.h"

#include <string_view>
#include <vector>

// Functions that find out where UTF-16 text can be divided. They must only be used on the main thread.

namespace Engine {

/// Returns the index after the grapheme that contains the unit at `index`. A grapheme is what readers see as one
/// character. The result is at most the length of the text.
int GraphemeEnd(std::u16string_view units, int index);
/// Returns the start of the grapheme that contains the unit at `index`. An index outside of the text is clamped to it.
int GraphemeStart(std::u16string_view units, int index);

/// Returns all graphemes of the text in their order.
std::vector<std::u16string_view> SplitGraphemes(std::u16string_view units);

/// Returns for each UTF-16 unit whether a wrapped line may start with it.
std::vector<bool> FindLineBreaks(std::u16string_view units);

char32_t FirstCodePoint(std::u16string_view units);

/// Whether a grapheme should be drawn as a colour emoji, even if the font for text contains it as well.
bool AsksForEmojiPicture(std::u16string_view grapheme);

/// Whether the character is invisible and only affects the layout, such as a soft hyphen or a word joiner.
bool IsInvisible(char32_t codePoint);

/// Returns a number for the script of a character, such as Latin or Greek. It is 0 for characters that don't belong
/// to one script, such as spaces and digits.
int ScriptOf(char32_t codePoint);

} // namespace Engine
