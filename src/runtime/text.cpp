/*
 * Trims, splits, joins, compares and parses UTF-8 text, and writes numbers. The trimming functions
 * and `TryParse` share two helpers that return views into the given text, so a copy is made only
 * for a final result. `ReplaceAll` is a `Split` followed by a `Join`. Changes of case use the
 * invariant culture, so they don't depend on the user's language.
 */
#include "runtime/text.h"

#include "runtime/culture.h"
#include "runtime/unicode.h"

#include <algorithm>
#include <charconv>
#include <cmath>

namespace Engine {
namespace {

// Reads whole characters, because a white space character can have several bytes. `start` moves
// only after a character has proved to be white space.
std::string_view WithoutLeadingSpace(std::string_view text) {
    size_t start = 0;
    for (size_t next = 0; next < text.size() && IsWhiteSpace(ReadAndAdvance(text, next));)
        start = next;
    return text.substr(start);
}

// Reads forward and remembers where the last visible character ended. For "a b" with two spaces
// after it, `end` becomes 1, then 3, and stays there.
std::string_view WithoutTrailingSpace(std::string_view text) {
    size_t end = 0;
    for (size_t next = 0; next < text.size();) {
        if (!IsWhiteSpace(ReadAndAdvance(text, next)))
            end = next;
    }
    return text.substr(0, end);
}

/// Returns a short text from which the same number can be read again.
template <class Real>
std::string TextWithFewestDigits(Real number) {
    // `std::to_chars` would write "nan" and "inf" for these.
    if (!std::isfinite(number))
        return std::isnan(number) ? "NaN" : number < 0 ? "-Infinity" : "Infinity";
    // Writes numbers of usual size without an exponent. By default, `std::to_chars` would write a timestamp such as
    // 1700000000 as 1.7e+09.
    const Real magnitude = std::abs(number);
    // The limits also keep the text within the buffer. Without an exponent, 1e300 would need 301
    // digits.
    const bool isOfUsualSize = magnitude == 0 || (magnitude >= Real(1e-4) && magnitude < Real(1e15));
    char buffer[48];
    const auto format = isOfUsualSize ? std::chars_format::fixed : std::chars_format::scientific;
    // Without a precision, `std::to_chars` writes the fewest digits that give the same number
    // again.
    return std::string(buffer, std::to_chars(buffer, std::end(buffer), number, format).ptr);
}

} // namespace

std::string Trim(std::string_view text) {
    return TrimEnd(WithoutLeadingSpace(text));
}

std::string TrimStart(std::string_view text) {
    return std::string(WithoutLeadingSpace(text));
}

std::string TrimEnd(std::string_view text) {
    return std::string(WithoutTrailingSpace(text));
}

bool IsBlank(std::string_view text) {
    return WithoutLeadingSpace(text).empty();
}

std::vector<std::string> Split(std::string_view text, std::string_view separator, SplitOptions options) {
    std::vector<std::string> parts;
    while (true) {
        // An empty separator would be found at the start again and again. It counts as not found,
        // so the whole text becomes one part.
        const size_t end = separator.empty() ? std::string_view::npos : text.find(separator);
        // "a,,b" gives "a", "" and "b", or only "a" and "b" with `RemoveEmpty`. An empty text
        // gives one empty part or none.
        if (const std::string_view part = text.substr(0, end); !part.empty() || options == SplitOptions::None)
            parts.emplace_back(part);
        if (end == std::string_view::npos)
            return parts;
        text.remove_prefix(end + separator.size());
    }
}

std::string Join(const std::vector<std::string>& parts, std::string_view separator) {
    std::string text;
    for (size_t i = 0; i < parts.size(); ++i)
        text.append(i > 0 ? separator : "").append(parts[i]);
    return text;
}

std::string ReplaceAll(std::string_view text, std::string_view from, std::string_view to) {
    // Inserted text isn't searched again. Replacing "a" with "aa" in "aba" gives "aabaa". An empty
    // `from` leaves the text as it is.
    return Join(Split(text, from), to);
}

std::string ToUpper(std::string_view text) {
    return Culture::Invariant().ToUpper(text);
}

std::string ToLower(std::string_view text) {
    return Culture::Invariant().ToLower(text);
}

bool EqualsIgnoreCase(std::string_view a, std::string_view b) {
    return a == b || ToLower(a) == ToLower(b);
}

template <class T>
std::optional<T> TryParse(std::string_view text) {
    // Most texts have no space around them, and removing it takes much longer than this check.
    const auto isVisibleAscii = [](char c) { return c > ' ' && c <= '~'; };
    // Bytes of characters outside ASCII fail this check, too, so Unicode white space is still
    // removed.
    const bool mayHaveSpaceAround = !text.empty() && !(isVisibleAscii(text.front()) && isVisibleAscii(text.back()));
    if (mayHaveSpaceAround)
        text = WithoutTrailingSpace(WithoutLeadingSpace(text));
    if constexpr (std::is_same_v<T, bool>) {
        const std::string word = ToLower(text);
        return word == "true" || word == "false" ? std::optional(word == "true") : std::nullopt;
    } else {
        // `std::from_chars` doesn't accept a plus sign before the number.
        if (text.starts_with('+') && !text.starts_with("+-"))
            text.remove_prefix(1);
        T number{};
        const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
        // The number must reach to the end of the text. For "12abc", `end` points to the "a", so
        // the result is null. An empty text or a number out of range sets `error`.
        return error == std::errc() && end == text.data() + text.size() ? std::optional(number) : std::nullopt;
    }
}

// The template is defined in this file, so other files can use it only with the types listed here.
template std::optional<bool> TryParse(std::string_view);
template std::optional<int32_t> TryParse(std::string_view);
template std::optional<uint32_t> TryParse(std::string_view);
template std::optional<int64_t> TryParse(std::string_view);
template std::optional<uint64_t> TryParse(std::string_view);
template std::optional<float> TryParse(std::string_view);
template std::optional<double> TryParse(std::string_view);

std::string RoundTripText(double number) {
    return TextWithFewestDigits(number);
}

std::string RoundTripText(float number) {
    return TextWithFewestDigits(number);
}

} // namespace Engine
