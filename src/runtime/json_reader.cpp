#include "runtime/json_reader.h"

#include "runtime/json.h"
#include "runtime/unicode.h"

#include <algorithm>
#include <bit>
#include <charconv>

namespace Engine {
namespace {

/// The length of an escape such as "\u00e9".
constexpr int unicodeEscapeLength = 6;

bool IsAsciiDigit(char c) {
    return c >= '0' && c <= '9';
}

/// Reads a number that is too close to 0 for a `double`, as the nearest `double`. Returns false if the number doesn't
/// fit into a `double` because it is too large.
bool TryReadAlmostZero(const std::string& number, double& target) {
    target = std::strtod(number.c_str(), nullptr);
    return std::abs(target) < 1;
}

/// Returns the position of the first byte that is a quote, a backslash, a control character or not ASCII.
const char* SkipPlain(const char* position, const char* end) {
    static_assert(std::endian::native == std::endian::little);
    // Checks eight bytes at once, and sets the top bit of each byte that the function searches for. `ones * c` has the
    // character `c` in all eight bytes. If a subtraction makes a byte negative, it borrows from the next one. So the
    // bytes after the first match may be wrong, but only the first match counts.
    constexpr uint64_t ones = 0x0101010101010101;
    for (uint64_t word = 0; end - position >= 8; position += 8) {
        std::memcpy(&word, position, 8);
        // A control character is less than a space, so the subtraction sets the top bit of its byte. The XOR turns a
        // quote into 0, and 0 - 1 sets the top bit, too.
        const uint64_t controls = word - ones * ' ';
        const uint64_t quotes = (word ^ ones * '"') - ones;
        const uint64_t backslashes = (word ^ ones * '\\') - ones;
        const uint64_t notAscii = word;
        const uint64_t special = controls | quotes | backslashes | notAscii;
        if (const uint64_t topBits = special & ones * 0x80)
            return position + std::countr_zero(topBits) / 8;
    }
    return std::find_if(position, end, [](unsigned char c) { return c == '"' || c == '\\' || c < ' ' || c >= 0x80; });
}

} // namespace

JsonReader::JsonReader(std::string_view text, std::string sourceName)
    : begin(text.data()), position(begin), end(begin + text.size()), sourceName(std::move(sourceName)) {
    Accept("\xEF\xBB\xBF");
}

bool JsonReader::Accept(std::string_view token) {
    if (!std::string_view(position, end).starts_with(token))
        return false;
    position += token.size();
    return true;
}

bool JsonReader::AcceptDigits() {
    const char* start = position;
    position = std::find_if_not(position, end, IsAsciiDigit);
    return position != start;
}

bool JsonReader::TryEnter(char opener) {
    if (SkipSpaceAndPeek() != opener)
        return false;
    if (++depth >= Json::maxDepth)
        Fail("nested too deeply");
    ++position;
    isBeforeFirstEntry = true;
    return true;
}

bool JsonReader::NextEntry(char closer) {
    const char next = SkipSpaceAndPeek();
    // One flag is enough for all levels. When an inner object or array ends, the outer one already has an entry.
    const bool isFirst = isBeforeFirstEntry;
    isBeforeFirstEntry = false;
    if (next == closer) {
        ++position;
        --depth;
        return false;
    }
    if (!isFirst && next != ',')
        Fail(closer == ']' ? "expected ',' or ']'" : "expected ',' or '}'");
    if (!isFirst)
        ++position;
    return true;
}

bool JsonReader::NextMember(std::string_view& key, std::string& buffer) {
    if (!NextEntry('}'))
        return false;
    if (SkipSpaceAndPeek() != '"')
        Fail("expected a member's name");
    key = ReadString(buffer);
    if (SkipSpaceAndPeek() != ':')
        Fail("expected ':'");
    ++position;
    return true;
}

Value JsonReader::ReadValue() {
    const char next = SkipSpaceAndPeek();
    if (next == '-' || IsAsciiDigit(next))
        return ReadNumber();
    if (Accept("true") || Accept("false"))
        return next == 't';
    if (Accept("null"))
        return {};
    std::string buffer;
    if (next == '"')
        return ReadString(buffer);
    if (TryEnterArray()) {
        const ListRef items;
        while (NextItem())
            items.Add(ReadValue());
        return items;
    }
    if (!TryEnterObject())
        Fail("expected a value");
    const DictionaryRef members;
    for (std::string_view key; NextMember(key, buffer);)
        members.Set(key, ReadValue());
    return members;
}

bool JsonReader::TryReadText(std::string& target) {
    if (SkipSpaceAndPeek() != '"')
        return false;
    std::string buffer;
    target = ReadString(buffer);
    return true;
}

bool JsonReader::TryReadInteger(int64_t least, int64_t greatest, int64_t& target) {
    const bool isNegative = SkipSpaceAndPeek() == '-';
    const char* first = position + (isNegative ? 1 : 0);
    const char* next = first;
    int64_t magnitude = 0;
    // Reads at most 18 digits, because a number of this length always fits into an `int64_t`.
    for (; next != end && IsAsciiDigit(*next) && next - first < 18; ++next)
        magnitude = magnitude * 10 + (*next - '0');
    const auto digitCount = next - first;
    const bool goesOn = next != end && (IsAsciiDigit(*next) || *next == '.' || *next == 'e' || *next == 'E');
    const bool hasLeadingZero = digitCount > 1 && *first == '0';
    const int64_t number = isNegative ? -magnitude : magnitude;
    if (digitCount == 0 || goesOn || hasLeadingZero || number < least || number > greatest)
        return false;
    target = number;
    position = next;
    return true;
}

Value JsonReader::ReadNumber() {
    // If this isn't a small integer, `position` stays at the beginning of the number.
    if (int64_t small = 0; TryReadInteger(INT32_MIN, INT32_MAX, small))
        return static_cast<int32_t>(small);
    const char* start = position;
    Accept("-");
    if (!Accept("0") && !AcceptDigits())
        Fail("expected a digit");
    const char* endOfWholePart = position;
    if (Accept(".") && !AcceptDigits())
        Fail("expected a digit");
    if (Accept("e") || Accept("E")) {
        if (!Accept("+"))
            Accept("-");
        if (!AcceptDigits())
            Fail("expected a digit");
    }
    const auto tryRead = [&](auto& target) { return std::from_chars(start, position, target).ec == std::errc(); };
    const bool isInteger = position == endOfWholePart;
    // `std::from_chars` refuses numbers that are almost 0, such as 1e-400.
    if (double real = 0; !isInteger && (tryRead(real) || TryReadAlmostZero({start, position}, real)))
        return real;
    if (int64_t integer = 0; isInteger && tryRead(integer))
        return integer;
    if (uint64_t large = 0; isInteger && tryRead(large))
        return large;
    Fail("the number is out of range");
}

std::string_view JsonReader::ReadString(std::string& buffer) {
    const char* start = ++position;
    position = SkipPlain(position, end);
    const bool isPlainUpToQuote = position != end && *position == '"';
    if (isPlainUpToQuote) {
        const std::string_view text(start, position);
        ++position;
        return text;
    }

    // The text may have escapes or invalid UTF-8, which must be replaced. So a copy is written into `buffer`.
    buffer.assign(start, position);
    while (!Accept("\"")) {
        if (position == end || (*position == '\\' && position + 1 == end))
            Fail("the text is not closed");
        if (static_cast<unsigned char>(*position) < ' ')
            Fail("a control character inside a text");
        if (*position == '\\') {
            AppendEscape(buffer);
        } else {
            size_t length = 0;
            AppendUtf8(buffer, ReadAndAdvance({position, end}, length));
            position += length;
        }
        start = position;
        position = SkipPlain(start, end);
        buffer.append(start, position);
    }
    return buffer;
}

void JsonReader::AppendEscape(std::string& text) {
    if (const std::optional<char16_t> unit = PeekUnicodeEscape()) {
        std::u16string units{*unit};
        position += unicodeEscapeLength;
        // A character beyond the first 65536 can be written as two escapes.
        if (const char16_t next = PeekUnicodeEscape().value_or(0); IsHighSurrogate(*unit) && IsLowSurrogate(next)) {
            units += next;
            position += unicodeEscapeLength;
        }
        text += FromUtf16(units);
        return;
    }
    ++position;
    constexpr std::string_view escapedLetters = "\"\\/bfnrt";
    constexpr std::string_view characters = "\"\\/\b\f\n\r\t";
    const size_t index = escapedLetters.find(*position);
    if (index == std::string_view::npos)
        Fail("an unknown escape");
    text += characters[index];
    ++position;
}

std::optional<char16_t> JsonReader::PeekUnicodeEscape() const {
    if (end - position < unicodeEscapeLength || position[0] != '\\' || position[1] != 'u')
        return std::nullopt;
    uint16_t unit = 0;
    const char* last = position + unicodeEscapeLength;
    return std::from_chars(position + 2, last, unit, 16).ptr == last ? std::optional<char16_t>(unit) : std::nullopt;
}

void JsonReader::ExpectEnd() {
    SkipSpaceAndPeek();
    if (position != end)
        Fail("expected the end of the text");
}

void JsonReader::Fail(std::string_view message) const {
    const std::string_view before(begin, position);
    const size_t lineStart = before.rfind('\n') + 1;
    throw DataError((sourceName.empty() ? "" : sourceName + ": ") + "line " +
                    std::to_string(std::ranges::count(before, '\n') + 1) + ", column " +
                    std::to_string(before.size() - lineStart + 1) + ": " + std::string(message));
}

} // namespace Engine
