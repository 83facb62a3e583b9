/*
 * Builds text from a pattern in a single pass from left to right. Ordinary characters are copied,
 * and the part between two braces goes to a helper that parses it, converts the chosen argument
 * and pads the result. A `FormatError` from any of these steps ends the pass and is thrown again
 * with the pattern and the position.
 */
#include "runtime/format.h"

#include "runtime/text.h"
#include "runtime/unicode.h"

namespace Engine {
namespace {

// Limits the padding of one placeholder, for either sign of the width.
constexpr int maxWidth = 1000;

std::string WriteArgument(const Value& argument, std::string_view format, const Culture& culture) {
    if (argument.IsNumber())
        return FormatNumber(argument, format, culture.numberFormat);
    // Only numbers and dates use `format`; for other values it has no effect.
    if (const std::optional<DateTime> date = argument.TryAs<DateTime>())
        return culture.FormatDate(*date, format);
    return argument.ToString();
}

/// Returns the text for one placeholder. `item` is the part between the braces. For example, "0,-8:N2" stands for the
/// argument 0 in the format "N2", in a column of 8 characters, and at its left side because of the minus.
std::string WriteItem(std::string_view item, std::span<const Value> arguments, const Culture& culture) {
    const size_t colon = item.find(':');
    // Cutting at the colon first leaves commas in the format alone, so "0:#,##0" has index 0 and
    // no width.
    const std::vector<std::string> indexAndWidth = Split(item.substr(0, colon), ",");
    const std::optional<uint32_t> index = TryParse<uint32_t>(indexAndWidth[0]);
    const std::optional<int> width = indexAndWidth.size() == 1 ? 0 : TryParse<int>(indexAndWidth[1]);
    if (!index || !width || indexAndWidth.size() > 2 || *width < -maxWidth || *width > maxWidth)
        throw FormatError("the placeholder is malformed");
    if (*index >= arguments.size())
        throw FormatError("there is no argument " + std::to_string(*index));

    const std::string_view format = colon == std::string_view::npos ? "" : item.substr(colon + 1);
    const std::string text = WriteArgument(arguments[*index], format, culture);
    // A text longer than the column is kept whole, because the difference is then negative and
    // becomes 0.
    const std::string padding(std::max(std::abs(*width) - Utf16Length(text), 0), ' ');
    return *width < 0 ? text + padding : padding + text;
}

} // namespace

std::string FormatValues(std::string_view pattern, std::span<const Value> arguments, const Culture& culture) {
    std::string text;
    size_t position = 0;
    try {
        for (; position < pattern.size(); ++position) {
            const char c = pattern[position];
            if (c != '{' && c != '}') {
                text += c;
            } else if (pattern.substr(position + 1).starts_with(c)) {
                // A doubled brace stands for a single one.
                text += c;
                // Skips the second brace, so "{{0}}" gives "{0}" and no argument is used.
                ++position;
            } else {
                const size_t end = pattern.find('}', position);
                if (c == '}' || end == std::string_view::npos)
                    throw FormatError("a brace has no partner");
                text += WriteItem(pattern.substr(position + 1, end - position - 1), arguments, culture);
                // Moves only after `WriteItem` has succeeded, so an error reports the opening
                // brace.
                position = end;
            }
        }
    } catch (const FormatError& error) {
        throw FormatError("Bad format \"" + std::string(pattern) + "\" at " + std::to_string(position) + ": " +
                          error.what());
    }
    return text;
}

} // namespace Engine
