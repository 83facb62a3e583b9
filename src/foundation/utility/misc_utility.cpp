/*
 * Formats texts for display: Roman numerals, replaced currency signs and coloured parts.
 * `FormatColor` splits the text at its markers, asks the provider for each colour, and puts the
 * pieces together again.
 */
#include "foundation/utility/misc_utility.h"

#include "runtime/console.h"
#include "runtime/format.h"
#include "runtime/text.h"

namespace Nuvo {
namespace {

constexpr std::string_view colorMarker = "[fc]";

bool IsTransparentBlack(Color color) {
    constexpr float tolerance = 9.999999439624929e-11f;
    // Opaque black isn't matched, because its alpha alone makes the sum 1.
    return color.r * color.r + color.g * color.g + color.b * color.b + color.a * color.a < tolerance;
}

std::string Colored(const std::string& text, Color color) {
    // Drops the first character of the colour's text, because the format writes its own "#".
    return Format("<color=#{0}>{1}</color>", ToLower(color.ToString().substr(1)), text);
}

} // namespace

std::string MiscUtility::ToRomanNumeral(int number) {
    static constexpr std::pair<int, std::string_view> numerals[] = {
        {1000, "M"}, {900, "CM"}, {500, "D"}, {400, "CD"}, {100, "C"}, {90, "XC"}, {50, "L"},
        {40, "XL"},  {10, "X"},   {9, "IX"},  {5, "V"},    {4, "IV"},  {1, "I"}};
    std::string text;
    // The values must be in descending order, with pairs such as "CM" among them. For example,
    // 1994 becomes "M", "CM", "XC" and "IV".
    for (const auto& [value, numeral] : numerals) {
        for (; number >= value; number -= value)
            text += numeral;
    }
    return text;
}

std::string MiscUtility::FormatCurrency(std::string_view str) {
    return ReplaceAll(ReplaceAll(str, "₱", "P$"), "฿", "B");
}

std::string MiscUtility::FormatColor(std::string_view str, bool withoutColors, const IColorProvider& colorProvider) {
    // The first piece is normal text. After that, there are three pieces for each coloured part: its text, the id of
    // its colour, and the normal text that follows.
    const std::vector<std::string> pieces = Split(str, colorMarker);
    std::string result = pieces.at(0);
    for (size_t i = 1; i < pieces.size(); i += 3) {
        // "a[fc]b[fc]7[fc]c" gives the pieces "a", "b", "7" and "c", so `i + 2` must still be a
        // valid index. A missing closing marker and an id that isn't a number both leave `id`
        // empty.
        const std::optional<int> id = i + 2 < pieces.size() ? TryParse<int>(pieces[i + 1]) : std::nullopt;
        if (!id) {
            Console::LogError(Format("string: {0} is not formatted properly to use FormatColor method", str));
            // The split removed the markers, so they are put back between the remaining pieces.
            return result.append(colorMarker) + Join({pieces.begin() + i, pieces.end()}, colorMarker);
        }
        const Color color = colorProvider.GetColor(*id);
        const bool isUnknownColor = IsTransparentBlack(color);
        result += withoutColors || isUnknownColor ? pieces[i] : Colored(pieces[i], color);
        result += pieces[i + 2];
    }
    return result;
}

} // namespace Nuvo
