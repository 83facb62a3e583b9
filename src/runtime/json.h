#pragma once

#include "runtime/value.h"

namespace Engine {

struct JsonWriteOptions {
    bool indented = false;
    /// Whether objects, structs and callbacks are written as text, which is useful in logs. If false, they cause a
    /// `DataError`.
    bool objectsAsText = false;
};

/// Converts JSON text to a `Value` and back. Safe to use on any thread. `runtime/fields.h` converts JSON to records.
class Json {
public:
    static constexpr int maxDepth = 256;

    /// Converts JSON text to a `Value`. Keeps the order of members. Integers keep their exact value and get the
    /// smallest `ValueKind` that can hold it.
    ///
    /// Replaces invalid Unicode instead of refusing it. Otherwise a damaged message of one player would make a whole
    /// answer unreadable. Throws a `DataError` with `sourceName`, line and column if the text cannot be parsed.
    static Value Parse(std::string_view text, std::string_view sourceName = {});

    /// Like `Parse`, but returns an empty optional if the text cannot be parsed.
    static std::optional<Value> TryParse(std::string_view text);

    /// Converts a value to JSON text. A real number always has a decimal point or an exponent. Infinity and
    /// not-a-number become texts. Throws `DataError` for a value that JSON cannot represent.
    static std::string Write(const Value& value, JsonWriteOptions options = {});

    /// Returns the member at a dotted path, such as "tech_tree.version". Returns a null pointer if there is no such
    /// member.
    static const Value* Select(const Value& root, std::string_view path);
};

} // namespace Engine
