/*
 * Finds the boundaries of graphemes and lines with ICU's break iterators, and classifies
 * characters by their Unicode properties. The boundary functions share one iterator for each kind
 * of boundary and give it a new text in each call that needs it. A position in an iterator is
 * therefore lost as soon as another call uses the same kind, and two threads would disturb each
 * other.
 */
#include "engine/text/segmentation.h"

#include "runtime/error.h"

#include <unicode/ubrk.h>
#include <unicode/uchar.h>
#include <unicode/uscript.h>

#include <algorithm>

namespace Engine {
namespace {

constexpr char16_t textSelector = 0xFE0E;
constexpr char16_t emojiSelector = 0xFE0F;
constexpr char16_t keycap = 0x20E3;

/// Returns an iterator over the text. Opening an iterator is slow, so there is only one of each kind, which is
/// used for all texts.
template <UBreakIteratorType boundaryKind>
UBreakIterator* IteratorOver(std::u16string_view units) {
    UErrorCode status = U_ZERO_ERROR;
    static const icu::LocalUBreakIteratorPointer iterator(ubrk_open(boundaryKind, "", nullptr, 0, &status));
    if (iterator.isNull())
        throw InvalidOperationError("The rules for dividing text are missing");
    // ICU doesn't copy the text, so `units` must stay alive and unchanged while the caller moves
    // the iterator.
    ubrk_setText(iterator.getAlias(), units.data(), static_cast<int>(units.size()), &status);
    return iterator.getAlias();
}

bool IsGraphemeByItself(char16_t unit) {
    constexpr char16_t firstCombiningMark = 0x300;
    // A carriage return and the line feed after it are one grapheme.
    return unit < firstCombiningMark && unit != '\r';
}

} // namespace

int GraphemeEnd(std::u16string_view units, int index) {
    if (index >= std::ssize(units))
        return static_cast<int>(units.size());
    return ubrk_following(IteratorOver<UBRK_CHARACTER>(units), index);
}

int GraphemeStart(std::u16string_view units, int index) {
    if (index <= 0 || index >= std::ssize(units))
        return std::clamp(index, 0, static_cast<int>(units.size()));
    UBreakIterator* iterator = IteratorOver<UBRK_CHARACTER>(units);
    // `ubrk_preceding` finds a boundary strictly before its argument. Called with `index` itself,
    // it would return the previous grapheme whenever `index` is already a start. Going to the end
    // first avoids this: for "e" with a combining accent and index 1, the end is 2 and the start
    // 0.
    const int end = ubrk_following(iterator, index);
    return ubrk_preceding(iterator, end);
}

std::vector<std::u16string_view> SplitGraphemes(std::u16string_view units) {
    // A text such as "abc" is cut into single units without ICU. One combining mark or surrogate
    // is enough to send the whole text through the iterator.
    const bool isSimple = std::ranges::all_of(units, IsGraphemeByItself);
    UBreakIterator* iterator = isSimple ? nullptr : IteratorOver<UBRK_CHARACTER>(units);
    std::vector<std::u16string_view> graphemes;
    graphemes.reserve(units.size());
    // The iterator begins at 0, so each `ubrk_next` returns the end of the grapheme that begins at
    // `start`.
    for (size_t start = 0; start < units.size(); start += graphemes.back().size())
        graphemes.push_back(units.substr(start, iterator ? ubrk_next(iterator) - start : 1));
    return graphemes;
}

std::vector<bool> FindLineBreaks(std::u16string_view units) {
    std::vector<bool> breaks(units.size());
    UBreakIterator* iterator = IteratorOver<UBRK_LINE>(units);
    // The first `ubrk_next` already moves past 0, so the first unit is never marked. The boundary
    // at the end is left out, because no unit follows it. For "a b", only index 2 is true.
    for (int index = ubrk_next(iterator); index != UBRK_DONE && index < std::ssize(units); index = ubrk_next(iterator))
        breaks[index] = true;
    return breaks;
}

char32_t FirstCodePoint(std::u16string_view units) {
    // Half of a surrogate pair without its partner is returned unchanged.
    if (units.size() >= 2 && U16_IS_LEAD(units[0]) && U16_IS_TRAIL(units[1]))
        return U16_GET_SUPPLEMENTARY(units[0], units[1]);
    return units.empty() ? 0 : units[0];
}

bool AsksForEmojiPicture(std::u16string_view grapheme) {
    const char32_t first = FirstCodePoint(grapheme);
    // `second` is 0 if the grapheme has only one code point. The minimum keeps `substr` from
    // throwing for an empty grapheme, where the length of code point 0 would be 1.
    const char32_t second = FirstCodePoint(grapheme.substr(std::min<size_t>(U16_LENGTH(first), grapheme.size())));
    // This is only a shortcut for ASCII characters, which are frequent.
    if (second == 0 && first < 0x80)
        return false;
    if (second == textSelector || !u_hasBinaryProperty(first, UCHAR_EMOJI))
        return false;
    const bool isPictureByDefault = u_hasBinaryProperty(first, UCHAR_EMOJI_PRESENTATION);
    const bool hasSkinTone = u_hasBinaryProperty(second, UCHAR_EMOJI_MODIFIER);
    // "©" can be an emoji but is text by default, so it needs the emoji selector after it. A digit
    // becomes a picture with a keycap mark, either directly after it or after the selector.
    return second == emojiSelector || second == keycap || isPictureByDefault || hasSkinTone;
}

bool IsInvisible(char32_t codePoint) {
    // The comparison with this value spares ASCII text the property lookups.
    constexpr char32_t firstInvisible = 0xAD;
    // Some letters are ignorable, too, such as the Hangul fillers. They can have a width, so they don't count.
    return codePoint >= firstInvisible && u_hasBinaryProperty(codePoint, UCHAR_DEFAULT_IGNORABLE_CODE_POINT) &&
           !u_isalpha(codePoint);
}

int ScriptOf(char32_t codePoint) {
    UErrorCode status = U_ZERO_ERROR;
    const UScriptCode script = uscript_getScript(codePoint, &status);
    // ICU numbers the common script 0 and the inherited one 1, and its code for a failure is
    // negative, so this covers all three.
    const bool isShared = script <= USCRIPT_INHERITED;
    return isShared ? 0 : script;
}

} // namespace Engine
