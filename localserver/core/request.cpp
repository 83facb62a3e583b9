/*
 * Decodes form-encoded bodies, looks up headers and builds JSON error answers. `ParseForm` cuts
 * the body into names and texts, which pass through `Unescape` and end up in `AddField`. No state
 * is kept between calls.
 */
#include "localserver/core/request.h"

#include "runtime/json.h"
#include "runtime/text.h"

#include <charconv>

namespace LocalServer {
namespace {

/// Returns the byte that a "%XX" at the start of the text encodes. Null if the text doesn't begin with one.
std::optional<char> EscapedByte(std::string_view text) {
    if (text.size() < 3 || text[0] != '%')
        return std::nullopt;
    unsigned char byte = 0;
    const char* end = text.data() + 3;
    // Parsing stops at the first character that isn't a hexadecimal digit, so "%4G" doesn't reach
    // `end`.
    const bool isHexadecimal = std::from_chars(text.data() + 1, end, byte, /*base=*/16).ptr == end;
    return isHexadecimal ? std::optional<char>(byte) : std::nullopt;
}

std::string Unescape(std::string_view text) {
    std::string result;
    while (!text.empty()) {
        const std::optional<char> byte = EscapedByte(text);
        // A "%" without two hexadecimal digits is kept as it is. "%2B" gives a plus sign, because
        // only an unescaped "+" becomes a space.
        result += byte.value_or(text[0] == '+' ? ' ' : text[0]);
        text.remove_prefix(byte ? 3 : 1);
    }
    return result;
}

// For "a=1&a=2&a=3", the field is first the text "1", then a list of "1" and "2", to which "3" is
// added.
void AddField(const DictionaryRef& fields, const std::string& name, const std::string& text) {
    Value& field = fields[name];
    if (field.IsNull())
        field = text;
    else if (field.IsList())
        field.AsList().Add(text);
    else
        field = ListRef{field, text};
}

} // namespace

std::optional<std::string> Request::Header(std::string_view name) const {
    for (const auto& [key, value] : headers) {
        if (EqualsIgnoreCase(key, name))
            return value;
    }
    return std::nullopt;
}

Reply Reply::Failure(int status, const std::string& message, const DictionaryRef& members) {
    const DictionaryRef answer{{"exception", message}};
    // Comes after the message, so a member called "exception" replaces it.
    for (const auto& [key, value] : members)
        answer.Set(key, value);
    return {status, Json::Write(answer)};
}

std::string WithoutLeadingSlash(std::string_view path) {
    return std::string(path.starts_with('/') ? path.substr(1) : path);
}

DictionaryRef ParseForm(std::string_view body) {
    DictionaryRef fields;
    // Splits before unescaping, so that "%26" and "%3D" can occur within a name or text.
    for (const std::string& field : Split(body, "&", SplitOptions::RemoveEmpty)) {
        const size_t equals = field.find('=');
        // Only the first "=" separates, so "a=b=c" gives "b=c".
        const std::string text = equals == std::string::npos ? "" : field.substr(equals + 1);
        AddField(fields, Unescape(field.substr(0, equals)), Unescape(text));
    }
    return fields;
}

} // namespace LocalServer
