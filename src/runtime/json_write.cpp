/*
 * Writes a value as JSON by recursion into one string, `output`. `WriteValue` chooses the form by
 * kind. `WriteItems` handles lists and dictionaries alike and calls back through `WriteItem` with
 * a greater depth. The text is checked for valid UTF-8 once, when it is complete. As `Write` may
 * move `output` away, a writer serves a single call.
 */
#include "runtime/json.h"
#include "runtime/text.h"
#include "runtime/unicode.h"

#include <cmath>
#include <cstdio>

namespace Engine {
namespace {

class JsonWriter {
public:
    explicit JsonWriter(JsonWriteOptions options) : options(options) {}

    std::string Write(const Value& value) {
        WriteValue(value, 0);
        return IsValidUtf8(output) ? std::move(output) : SanitizeUtf8(output);
    }

private:
    void WriteValue(const Value& value, int depth) {
        // Visited containers aren't recorded, so a list that contains itself is noticed only when
        // the depth reaches the limit.
        if (depth >= Json::maxDepth)
            throw DataError("Cannot write JSON that is nested so deeply, or contains itself");
        switch (value.Kind()) {
        case ValueKind::Null: output += "null"; break;
        case ValueKind::Bool: output += value.As<bool>() ? "true" : "false"; break;
        case ValueKind::Int32:
        case ValueKind::Int64: output += std::to_string(value.As<int64_t>()); break;
        case ValueKind::UInt64: output += std::to_string(value.As<uint64_t>()); break;
        case ValueKind::Float: WriteReal(value.As<float>()); break;
        case ValueKind::Double: WriteReal(value.As<double>()); break;
        case ValueKind::Text: WriteText(value.AsText()); break;
        case ValueKind::List: WriteItems(value.AsList(), "[]", depth); break;
        case ValueKind::Dictionary: WriteItems(value.AsDictionary(), "{}", depth); break;
        default:
            if (!options.objectsAsText)
                throw DataError("Cannot write " + value.KindName() + " as JSON");
            WriteText(value.ToString());
        }
    }

    // Keeps the number's own type, because the `float` 0.1 widened to a `double` would be about
    // 0.100000001490116.
    template <class Real>
    void WriteReal(Real number) {
        const std::string text = RoundTripText(number);
        // JSON has no number for infinity or not-a-number, so they become texts in quotes.
        if (!std::isfinite(number))
            return WriteText(text);
        output += text;
        // A text such as "2" becomes "2.0", because `JsonReader::ReadNumber` would otherwise
        // return an integer.
        if (text.find_first_of(".e") == std::string::npos)
            output += ".0";
    }

    void WriteText(std::string_view text) {
        output += '"';
        for (const char c : text) {
            // The cast matters where `char` is signed: the bytes of "é" would be negative and
            // count as control characters.
            if (c == '"' || c == '\\' || static_cast<unsigned char>(c) < ' ')
                WriteEscape(c);
            else
                output += c;
        }
        output += '"';
    }

    void WriteEscape(char c) {
        constexpr std::string_view plain = "\"\\\b\f\n\r\t";
        constexpr std::string_view escaped = "\"\\bfnrt";
        char buffer[8];
        if (const size_t index = plain.find(c); index != std::string_view::npos)
            std::snprintf(buffer, sizeof buffer, "\\%c", escaped[index]);
        else
            std::snprintf(buffer, sizeof buffer, "\\u%04x", static_cast<unsigned char>(c));
        output += buffer;
    }

    template <class Container>
    void WriteItems(const Container& items, std::string_view brackets, int depth) {
        output += brackets[0];
        bool isFirst = true;
        for (const auto& item : items) {
            if (!isFirst)
                output += ',';
            isFirst = false;
            BreakLine(depth + 1);
            WriteItem(item, depth + 1);
        }
        // If the loop never ran, the brackets stay together as "[]", even with indentation.
        const bool isEmpty = isFirst;
        if (!isEmpty)
            BreakLine(depth);
        output += brackets[1];
    }

    void WriteItem(const Value& item, int depth) { WriteValue(item, depth); }

    void WriteItem(const DictionaryRef::value_type& member, int depth) {
        WriteText(member.key);
        output += options.indented ? ": " : ":";
        WriteValue(member.value, depth);
    }

    void BreakLine(int depth) {
        if (options.indented)
            output.append("\n").append(static_cast<size_t>(depth) * 2, ' ');
    }

    JsonWriteOptions options;
    std::string output;
};

} // namespace

std::string Json::Write(const Value& value, JsonWriteOptions options) {
    return JsonWriter(options).Write(value);
}

} // namespace Engine
