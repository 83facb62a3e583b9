#pragma once

#include "ui/widgets/widget_data_path.h"

namespace Engine {
class SceneNode;
}

namespace Nuvo {

/// Functions that find, write and convert values in widget data.
class WidgetUtils {
public:
    static constexpr std::string_view PathNotFoundMessage =
        "Size {0} Path {1} could not be found in widget model data for {2}";
    static constexpr std::string_view IncorrectKeyMessage = "Error trying to add key {0} to parent node {1}";

    /// Returns the value at the end of a path. If a step is missing, throws an error that names `nodeInErrors`.
    static Value TraverseTree(Value tree, const WidgetDataPath& path, const SceneNode& nodeInErrors);

    /// Adds or replaces a dictionary's member, or replaces a list's item.
    static void AddLeafNode(const Value& container, const WidgetDataKey& key, Value value);

    /// Converts any integer to 64 bits. Integers in preview data and in code often have only 32 bits. Throws
    /// `InvalidCastError` for other values.
    static int64_t SafeUnboxLong(const Value& value);

    /// Whether the value is null, a `bool`, a number or a text. Only these can be converted to a number. Null becomes
    /// 0, and a text must contain a number.
    static bool HasNumberForm(const Value& value) { return value.Kind() <= ValueKind::Text; }

    // The functions below throw `InvalidCastError` if `HasNumberForm` is false, and `FormatError` for a text that
    // cannot be parsed.

    static bool ToBool(const Value& value);
    static double ToDouble(const Value& value);
    static float ToFloat(const Value& value) { return static_cast<float>(ToDouble(value)); }
};

} // namespace Nuvo
