#include "ui/text/emoji_utility.h"

#include "engine/text/segmentation.h"
#include "runtime/format.h"
#include "runtime/text.h"
#include "runtime/unicode.h"
#include "ui/text/emoji_data.h"

#include <unicode/uchar.h>

namespace Nuvo {
namespace {

constexpr std::string_view zeroWidthJoiner = "\u200D";
constexpr std::string_view emojiSelector = "\uFE0F";

bool IsEmoji(std::u16string_view grapheme) {
    constexpr char16_t textSelector = 0xFE0E;
    // Signs such as the copyright sign, which are ordinary text unless an emoji selector follows them.
    constexpr std::u32string_view everydaySigns = U"\u00A9\u00AE\u2122\u265F";
    const char32_t first = FirstCodePoint(grapheme);
    const bool isAscii = first < 0x80; // Unicode also counts digits as emojis.
    if (isAscii || everydaySigns.find(first) != everydaySigns.npos)
        return AsksForEmojiPicture(grapheme);
    return u_hasBinaryProperty(first, UCHAR_EMOJI) && !grapheme.ends_with(textSelector);
}

/// Returns the name of the picture for this character. Returns null if the character isn't an emoji, or if there is no
/// picture for it.
std::optional<std::string> SpriteNameOf(std::u16string_view grapheme) {
    if (!IsEmoji(grapheme))
        return std::nullopt;
    const std::string name = EmojiUtility::ToCodePoints(EmojiUtility::RemoveVS16s(FromUtf16(grapheme)));
    return EmojiData::HasSprite(name) ? std::optional(name) : std::nullopt;
}

} // namespace

int DisplayText::FromRaw(int rawPosition) const {
    const int index = std::max(rawPosition, 0);
    return index < std::ssize(rawToDisplayIndexes) ? rawToDisplayIndexes[index] : Length();
}

int DisplayText::ToRaw(int displayPosition) const {
    const int index = std::max(displayPosition, 0);
    return index < Length() ? displayToRawIndexes[index] : static_cast<int>(rawToDisplayIndexes.size());
}

DisplayText EmojiUtility::ParseForStandardText(std::string_view text) {
    DisplayText parsed;
    std::u16string displayUnits;
    // Appends one unit to the display text, which stands for `rawUnitCount` units of the raw text. For an emoji of two
    // units and the letter "a", `displayToRawIndexes` becomes {0, 2}, and `rawToDisplayIndexes` becomes {0, 0, 1}.
    const auto appendUnit = [&](char16_t unit, size_t rawUnitCount) {
        const auto rawIndex = static_cast<int>(parsed.rawToDisplayIndexes.size());
        const auto displayIndex = static_cast<int>(displayUnits.size());
        parsed.displayToRawIndexes.push_back(rawIndex);
        parsed.rawToDisplayIndexes.insert(parsed.rawToDisplayIndexes.end(), rawUnitCount, displayIndex);
        displayUnits += unit;
    };

    const std::u16string rawUnits = ToUtf16(text);
    for (const std::u16string_view grapheme : SplitGraphemes(rawUnits)) {
        if (const std::optional<std::string> name = SpriteNameOf(grapheme)) {
            parsed.emojis.push_back({static_cast<int>(displayUnits.size()), *name});
            appendUnit(DisplayText::placeholder, grapheme.size());
        } else {
            for (const char16_t unit : grapheme)
                appendUnit(unit, /*rawUnitCount=*/1);
        }
    }
    parsed.text = FromUtf16(displayUnits);
    return parsed;
}

std::string EmojiUtility::ParseForRichText(std::string_view text) {
    std::string parsed;
    const std::u16string units = ToUtf16(text);
    for (const std::u16string_view grapheme : SplitGraphemes(units)) {
        const std::optional<std::string> name = SpriteNameOf(grapheme);
        parsed += name ? Format("<sprite name=\"{0}\">", *name) : FromUtf16(grapheme);
    }
    return parsed;
}

std::string EmojiUtility::RemoveVS16s(std::string_view rawEmoji) {
    // VS16 is the emoji selector. The names of joined emoji can contain it, so it is only removed from single ones.
    const bool isJoined = rawEmoji.find(zeroWidthJoiner) != rawEmoji.npos;
    return isJoined ? std::string(rawEmoji) : ReplaceAll(rawEmoji, emojiSelector, "");
}

std::string EmojiUtility::ToCodePoints(std::string_view text) {
    std::string name;
    for (size_t next = 0; next < text.size();)
        name += (name.empty() ? "" : "-") + ToCodePoint(ReadAndAdvance(text, next));
    return name;
}

std::string EmojiUtility::ToCodePoint(char32_t codePoint) {
    return Format("{0:x}", static_cast<int>(codePoint));
}

} // namespace Nuvo
