#pragma once

#include "ui/widgets/widget_data_path.h"

namespace Engine {
class SceneNode;
}

namespace Nuvo {

/// Walks, writes and converts widget data.
class WidgetUtils {
public:
    static constexpr std::string_view PathNotFoundMessage =
        "Size {0} Path {1} could not be found in widget model data for {2}";
    static constexpr std::string_view IncorrectKeyMessage = "Error trying to add key {0} to parent node {1}";

    /// The value at the end of the path. Throws when a step is missing, naming `queryObject`.
    static Value TraverseTree(Value tree, const WidgetDataPath& path, const SceneNode& queryObject);

    /// Adds or replaces a dictionary's member, or replaces a list's item.
    static void AddLeafNode(const Value& tree, const WidgetDataKey& key, Value node);

    /// Takes an integer of any width, since previews and literals hold 32-bit ones.
    static int64_t SafeUnboxLong(const Value& value);

    /// Null (as 0), a truth value, a number or a text, which may still fail to parse.
    static bool HasNumberForm(const Value& value) { return value.Kind() <= ValueKind::Text; }

    // These throw `InvalidCastError` without a number form, and `FormatError` for a text that does not parse.

    static bool ToBool(const Value& value);
    static double ToDouble(const Value& value);
    static float ToFloat(const Value& value) { return static_cast<float>(ToDouble(value)); }
};

} // namespace Nuvo
