#pragma once

#include "runtime/value.h"

namespace Engine {

struct JsonWriteOptions {
    bool indented = false;
    /// Write objects, structs and callbacks as their text instead of refusing them. For logs.
    bool objectsAsText = false;
};

/// JSON text to and from `Value`; safe on any thread. For typed records see `runtime/fields.h`.
class Json {
public:
    static constexpr int maxDepth = 256;

    /// Keeps member order and exact numbers; an integer gets the narrowest kind that holds it.
    /// Skips a byte-order mark and replaces broken Unicode, so that one player's mangled message
    /// cannot spoil a whole answer. Throws `DataError` with `sourceName`, line and column.
    static Value Parse(std::string_view text, std::string_view sourceName = {});

    /// Nothing when the text is malformed.
    static std::optional<Value> TryParse(std::string_view text);

    /// A real number always has a point or an exponent; one that is not finite becomes a text.
    /// Throws `DataError` for what JSON cannot hold.
    static std::string Write(const Value& value, JsonWriteOptions options = {});

    /// The member at a dotted path such as "tech_tree.version", or a null pointer when it is absent.
    static const Value* Select(const Value& root, std::string_view path);
};

} // namespace Engine
