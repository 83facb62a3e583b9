/*
 * Works on JSON text without building values from it: one function mends its Unicode, the other
 * locates the first error. `SyntaxChecker` walks the grammar by recursive descent with one shared
 * `position`. A check that succeeds leaves `position` behind what it read. One that fails stores
 * `fault` and returns false up to `FirstFault`, which turns the position into a line and column.
 */
#include "runtime/json_syntax.h"

#include "runtime/json.h"
#include "runtime/text.h"
#include "runtime/unicode.h"

#include <algorithm>
#include <charconv>

namespace Engine::Detail {
namespace {

constexpr size_t escapeLength = 6;

/// The code unit of a "\uXXXX" at `position`.
std::optional<char16_t> EscapedUnit(std::string_view text, size_t position) {
    if (position + escapeLength > text.size() || text.substr(position, 2) != "\\u")
        return std::nullopt;
    uint16_t unit = 0;
    const char* end = text.data() + position + escapeLength;
    return std::from_chars(end - 4, end, unit, 16).ptr == end ? std::optional<char16_t>(unit) : std::nullopt;
}

class SyntaxChecker {
public:
    explicit SyntaxChecker(std::string_view text) : text(text) {}

    std::string FirstFault() {
        if (CheckValue(0)) {
            SkipSpace();
            Fail(position < text.size() ? "expected the end of the text" : "the text cannot be read");
        }
        const std::string_view before = text.substr(0, position);
        // Without a line break before the fault, `rfind` gives `npos`, and adding 1 wraps it to 0.
        // The column counts bytes, so "é" takes two.
        const size_t lineStart = before.rfind('\n') + 1;
        return "line " + std::to_string(std::ranges::count(before, '\n') + 1) + ", column " +
               std::to_string(before.size() - lineStart + 1) + ": " + fault;
    }

private:
    // Returns false so that a check can end with it. The callers then stop without moving
    // `position`, which still marks the fault.
    bool Fail(std::string message) {
        fault = std::move(message);
        return false;
    }

    void SkipSpace() { position = std::min(text.find_first_not_of(" \t\r\n", position), text.size()); }

    bool Accept(std::string_view token) {
        if (!text.substr(position).starts_with(token))
            return false;
        position += token.size();
        return true;
    }

    bool AcceptAfterSpace(std::string_view token) {
        SkipSpace();
        return Accept(token);
    }

    bool AcceptDigits() {
        const size_t start = position;
        position = std::min(text.find_first_not_of("0123456789", position), text.size());
        return position > start;
    }

    bool CheckValue(int depth) {
        // Bounds the recursion. If `maxDepth` were 3, "[[[1]]]" would fail at the 1, whose depth
        // is 3.
        if (depth >= Json::maxDepth)
            return Fail("nested too deeply");
        if (AcceptAfterSpace("{"))
            return CheckItems(depth, "}");
        if (Accept("["))
            return CheckItems(depth, "]");
        if (Accept("\""))
            return CheckRestOfText();
        return Accept("true") || Accept("false") || Accept("null") || CheckNumber();
    }

    bool CheckItems(int depth, const std::string& closer) {
        if (AcceptAfterSpace(closer))
            return true;
        do {
            // A comma leads back here, so "[1,]" fails at the bracket with "expected a value".
            if ((closer == "}" && !CheckKey()) || !CheckValue(depth + 1))
                return false;
        } while (AcceptAfterSpace(","));
        return Accept(closer) || Fail("expected ',' or '" + closer + "'");
    }

    bool CheckKey() {
        if (!AcceptAfterSpace("\""))
            return Fail("expected a member's name");
        return CheckRestOfText() && (AcceptAfterSpace(":") || Fail("expected ':'"));
    }

    bool CheckRestOfText() {
        for (; position < text.size(); ++position) {
            if (Accept("\""))
                return true;
            if (static_cast<unsigned char>(text[position]) < ' ')
                return Fail("a control character inside a text");
            if (text[position] != '\\' || EscapedUnit(text, position) || position + 1 == text.size())
                continue;
            if (!Contains("\"\\/bfnrt", text.substr(++position, 1)))
                return Fail("an unknown escape");
        }
        return Fail("the text is not closed");
    }

    bool CheckNumber() {
        const size_t start = position;
        Accept("-");
        if (!Accept("0") && !AcceptDigits())
            return Fail("expected a value");
        if (Accept(".") && !AcceptDigits())
            return Fail("expected a digit");
        if (Accept("e") || Accept("E")) {
            if (!Accept("+"))
                Accept("-");
            if (!AcceptDigits())
                return Fail("expected a digit");
        }
        const std::string_view number = text.substr(start, position - start);
        const bool isReal = number.find_first_of(".eE") != std::string_view::npos;
        // The unsigned attempt covers integers from 9223372036854775808 to 18446744073709551615.
        const bool fits = isReal ? TryParse<double>(number).has_value()
                                 : TryParse<int64_t>(number).has_value() || TryParse<uint64_t>(number).has_value();
        return fits || Fail("the number is out of range");
    }

    std::string_view text;
    size_t position = 0;
    std::string fault;
};

} // namespace

std::string RepairJsonUnicode(std::string_view text) {
    std::string repaired = SanitizeUtf8(text);
    for (size_t at = repaired.find('\\'); at != std::string::npos; at = repaired.find('\\', at + 2)) {
        const char16_t unit = EscapedUnit(repaired, at).value_or(0);
        if (IsHighSurrogate(unit) && IsLowSurrogate(EscapedUnit(repaired, at + escapeLength).value_or(0)))
            at += escapeLength;
        else if (IsHighSurrogate(unit) || IsLowSurrogate(unit))
            repaired.replace(at, escapeLength, "\\ufffd");
    }
    return repaired;
}

std::string DescribeJsonFault(std::string_view text) {
    return SyntaxChecker(text).FirstFault();
}

} // namespace Engine::Detail
