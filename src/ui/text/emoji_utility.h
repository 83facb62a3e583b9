#pragma once

#include "runtime/namespaces.h"

#include <string>
#include <string_view>
#include <vector>

namespace Nuvo {

struct EmojiStruct {
    bool operator==(const EmojiStruct&) const = default;

    /// The position of the emoji's placeholder in the display text.
    int pos = 0;
    /// The emoji's name, as `EmojiUtility::ToCodePoints` returns it.
    std::string emoji;
};

/// A copy of a raw text in which each emoji with a picture is replaced by a placeholder. Positions in both texts count
/// UTF-16 units.
struct DisplayText {
    static constexpr char16_t placeholder = 0x3164;

    int Length() const { return static_cast<int>(displayToRawIndexes.size()); }

    /// This and the next function convert positions between the raw text and the display text. A position outside the
    /// text counts as the nearer end.
    int FromRaw(int rawPosition) const;
    int ToRaw(int displayPosition) const;

    std::string text;
    std::vector<EmojiStruct> emojis;
    /// For each UTF-16 unit of the raw text, its position in the display text. For all units of a replaced emoji, this
    /// is the position of the placeholder.
    std::vector<int> rawToDisplayIndexes;
    /// For each UTF-16 unit of the display text, its position in the raw text. For a placeholder, this is the position
    /// where the replaced emoji begins.
    std::vector<int> displayToRawIndexes;
};

/// Finds and replaces the emoji in a text. Emoji without a picture stay in the text.
class EmojiUtility {
public:
    static DisplayText ParseForStandardText(std::string_view text);
    /// Replaces each emoji with a `<sprite>` tag. Doesn't escape the other characters.
    static std::string ParseForRichText(std::string_view text);

    /// Removes the invisible character U+FE0F, which asks for a picture instead of a plain symbol. If several emoji are
    /// joined into one, nothing is removed.
    static std::string RemoveVS16s(std::string_view rawEmoji);
    /// Returns the code points of a text as hexadecimal numbers, such as "1f1fa-1f1f8".
    static std::string ToCodePoints(std::string_view text);
    static std::string ToCodePoint(char32_t codePoint);
};

} // namespace Nuvo
