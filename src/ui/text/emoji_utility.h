#pragma once

#include "runtime/namespaces.h"

#include <string>
#include <string_view>
#include <vector>

namespace Nuvo {

struct EmojiStruct {
    bool operator==(const EmojiStruct&) const = default;

    /// Of its placeholder in the display text.
    int pos = 0;
    /// Its name.
    std::string emoji;
};

/// A raw text with one placeholder for each emoji that has a picture. Indices count UTF-16 units.
struct DisplayText {
    static constexpr char16_t placeholder = 0x3164;

    int Length() const { return static_cast<int>(parsedToRawIndexes.size()); }

    /// These two take any position; one outside the text gives the nearer end.
    int FromRaw(int rawPosition) const;
    int ToRaw(int displayPosition) const;

    std::string text;
    std::vector<EmojiStruct> emojis;
    /// For each raw unit, the display character that it belongs to.
    std::vector<int> rawToParsedIndexes;
    /// For each display character, its first raw unit.
    std::vector<int> parsedToRawIndexes;
};

/// Finds the emoji in a text. One that has no picture stays as it is.
class EmojiUtility {
public:
    static DisplayText ParseForStandardText(std::string_view text);
    /// Puts a sprite tag in the place of each emoji. It escapes nothing.
    static std::string ParseForRichText(std::string_view text);

    /// Without the selectors that ask for a picture, unless it is a joined sequence.
    static std::string RemoveVS16s(std::string_view rawEmoji);
    /// In hexadecimal joined by "-", as in "1f1fa-1f1f8".
    static std::string ToCodePoints(std::string_view text);
    static std::string ToCodePoint(char32_t codePoint);
};

} // namespace Nuvo
