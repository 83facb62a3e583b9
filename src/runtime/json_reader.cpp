#include "runtime/json_reader.h"

#include "runtime/json.h"
#include "runtime/unicode.h"

#include <algorithm>
#include <bit>
#include <charconv>

namespace Engine {
namespace {

constexpr int escapeLength = 6;

bool IsAsciiDigit(char c) {
    return c >= '0' && c <= '9';
}

/// For a number that does not fit into a `double`. Returns true if the number is too close to 0, and false if it is too
/// large. Sets `zero` to the nearest `double`.
bool IsTiny(const std::string& number, double& zero) {
    zero = std::strtod(number.c_str(), nullptr);
    return std::abs(zero) < 1;
}

/// Returns the position of the first byte that is a quote, a backslash, a control character or not ASCII.
const char* SkipPlain(const char* at, const char* end) {
    static_assert(std::endian::native == std::endian::little);
    // This checks eight bytes at once. The subtractions set the top bit of each byte that the function searches for.
    // They may also set this bit in bytes after it, but only the first byte with this bit counts.
    constexpr uint64_t ones = 0x0101010101010101;
    for (uint64_t word = 0; end - at >= 8; at += 8) {
        std::memcpy(&word, at, 8);
        const uint64_t special =
            ((word ^ ones * '"') - ones) | ((word ^ ones * '\\') - ones) | (word - ones * ' ') | word;
        if (const uint64_t marks = special & ones * 0x80)
            return at + std::countr_zero(marks) / 8;
    }
    return std::find_if(at, end, [](unsigned char c) { return c == '"' || c == '\\' || c < ' ' || c >= 0x80; });
}

} // namespace

JsonReader::JsonReader(std::string_view text, std::string sourceName)
    : begin(text.data()), at(begin), end(begin + text.size()), sourceName(std::move(sourceName)) {
    Accept("\xEF\xBB\xBF");
}

bool JsonReader::Accept(std::string_view token) {
    if (!std::string_view(at, end).starts_with(token))
        return false;
    at += token.size();
    return true;
}

bool JsonReader::AcceptDigits() {
    const char* start = at;
    at = std::find_if_not(at, end, IsAsciiDigit);
    return at != start;
}

bool JsonReader::TryEnter(char opener) {
    if (Peek() != opener)
        return false;
    if (++depth >= Json::maxDepth)
        Fail("nested too deeply");
    ++at;
    hasJustEntered = true;
    return true;
}

bool JsonReader::Next(char closer) {
    const char next = Peek();
    const bool isFirst = std::exchange(hasJustEntered, false);
    if (next == closer) {
        ++at;
        --depth;
        return false;
    }
    if (!isFirst && next != ',')
        Fail(closer == ']' ? "expected ',' or ']'" : "expected ',' or '}'");
    at += isFirst ? 0 : 1;
    return true;
}

bool JsonReader::NextMember(std::string_view& key, std::string& spare) {
    if (!Next('}'))
        return false;
    if (Peek() != '"')
        Fail("expected a member's name");
    key = ReadString(spare);
    if (Peek() != ':')
        Fail("expected ':'");
    ++at;
    return true;
}

Value JsonReader::ReadValue() {
    const char next = Peek();
    if (next == '-' || IsAsciiDigit(next))
        return ReadNumber();
    if (Accept("true") || Accept("false"))
        return next == 't';
    if (Accept("null"))
        return {};
    std::string spare;
    if (next == '"')
        return ReadString(spare);
    if (TryEnterArray()) {
        const ValueList items;
        while (NextItem())
            items.Add(ReadValue());
        return items;
    }
    if (!TryEnterObject())
        Fail("expected a value");
    const ValueDictionary members;
    for (std::string_view key; NextMember(key, spare);)
        members.Set(key, ReadValue());
    return members;
}

bool JsonReader::TryReadText(std::string& target) {
    if (Peek() != '"')
        return false;
    std::string spare;
    target = ReadString(spare);
    return true;
}

bool JsonReader::TryReadInteger(int64_t least, int64_t greatest, int64_t& target) {
    const bool isNegative = Peek() == '-';
    const char* first = at + (isNegative ? 1 : 0);
    const char* next = first;
    int64_t size = 0;
    // Reads at most 18 digits, because a number of this length always fits into an `int64_t`.
    for (; next != end && IsAsciiDigit(*next) && next - first < 18; ++next)
        size = size * 10 + (*next - '0');
    const bool goesOn = next != end && (IsAsciiDigit(*next) || *next == '.' || *next == 'e' || *next == 'E');
    target = isNegative ? -size : size;
    if (next == first || goesOn || (*first == '0' && next - first > 1) || target < least || target > greatest)
        return false;
    at = next;
    return true;
}

Value JsonReader::ReadNumber() {
    if (int64_t small = 0; TryReadInteger(INT32_MIN, INT32_MAX, small))
        return static_cast<int32_t>(small);
    const char* start = at;
    Accept("-");
    if (!Accept("0") && !AcceptDigits())
        Fail("expected a digit");
    const char* endOfWhole = at;
    if (Accept(".") && !AcceptDigits())
        Fail("expected a digit");
    if (Accept("e") || Accept("E")) {
        if (!Accept("+"))
            Accept("-");
        if (!AcceptDigits())
            Fail("expected a digit");
    }
    const auto fits = [&](auto& number) { return std::from_chars(start, at, number).ec == std::errc(); };
    if (double real = 0; at != endOfWhole && (fits(real) || IsTiny({start, at}, real)))
        return real;
    if (int64_t integer = 0; at == endOfWhole && fits(integer))
        return integer;
    if (uint64_t large = 0; at == endOfWhole && fits(large))
        return large;
    Fail("the number is out of range");
}

std::string_view JsonReader::ReadString(std::string& spare) {
    const char* start = ++at;
    at = SkipPlain(at, end);
    if (at != end && *at == '"')
        return {start, at++};

    spare.assign(start, at);
    while (!Accept("\"")) {
        if (at == end || (*at == '\\' && at + 1 == end))
            Fail("the text is not closed");
        if (static_cast<unsigned char>(*at) < ' ')
            Fail("a control character inside a text");
        if (*at == '\\') {
            AppendEscape(spare);
        } else {
            size_t length = 0;
            AppendUtf8(spare, NextCodePoint({at, end}, length));
            at += length;
        }
        start = std::exchange(at, SkipPlain(at, end));
        spare.append(start, at);
    }
    return spare;
}

void JsonReader::AppendEscape(std::string& text) {
    if (const std::optional<char16_t> unit = PeekEscapedUnit()) {
        std::u16string units{*unit};
        at += escapeLength;
        if (const char16_t next = PeekEscapedUnit().value_or(0); IsHighSurrogate(*unit) && IsLowSurrogate(next)) {
            units += next;
            at += escapeLength;
        }
        text += FromUtf16(units);
        return;
    }
    const size_t index = std::string_view("\"\\/bfnrt").find(*++at);
    if (index == std::string_view::npos)
        Fail("an unknown escape");
    text += "\"\\/\b\f\n\r\t"[index];
    ++at;
}

std::optional<char16_t> JsonReader::PeekEscapedUnit() const {
    if (end - at < escapeLength || at[0] != '\\' || at[1] != 'u')
        return std::nullopt;
    uint16_t unit = 0;
    const char* last = at + escapeLength;
    return std::from_chars(at + 2, last, unit, 16).ptr == last ? std::optional<char16_t>(unit) : std::nullopt;
}

void JsonReader::ExpectEnd() {
    Peek();
    if (at != end)
        Fail("expected the end of the text");
}

void JsonReader::Fail(std::string_view message) const {
    const std::string_view before(begin, at);
    const size_t lineStart = before.rfind('\n') + 1;
    throw DataError((sourceName.empty() ? "" : sourceName + ": ") + "line " +
                    std::to_string(std::ranges::count(before, '\n') + 1) + ", column " +
                    std::to_string(before.size() - lineStart + 1) + ": " + std::string(message));
}

} // namespace Engine
