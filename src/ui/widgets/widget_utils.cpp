#include "ui/widgets/widget_utils.h"

#include "engine/scene/scene_node.h"
#include "runtime/format.h"

namespace Nuvo {
namespace {

/// Returns the value to which a step of a path leads inside `node`, or null if it is missing.
const Value* FindStep(const Value& node, const WidgetDataKey& step) {
    switch (step.keyType) {
    case WidgetDataKeyType::STRING: return node.AsDictionary().Find(step.keyAsString);
    case WidgetDataKeyType::INTEGER: {
        const ListRef list = node.AsList(); // Refers to the list in `node`, and is no copy.
        return step.keyAsInt < list.Count() ? &list[step.keyAsInt] : nullptr;
    }
    }
    return &node; // A step of an unknown type is skipped.
}

} // namespace

Value WidgetUtils::TraverseTree(Value tree, const WidgetDataPath& path, const SceneNode& nodeInErrors) {
    for (const WidgetDataKey& step : path) {
        const Value* next = FindStep(tree, step);
        if (!next)
            throw KeyNotFoundError(Format(PathNotFoundMessage, path.Count(), path, nodeInErrors.Name()));
        tree = *next;
    }
    return tree;
}

void WidgetUtils::AddLeafNode(const Value& container, const WidgetDataKey& key, Value value) {
    if (key.keyType == WidgetDataKeyType::STRING)
        container.AsDictionary().Set(key.keyAsString, std::move(value));
    else if (key.keyAsInt < container.AsList().Count()) // Items can be replaced, but not added.
        container.AsList()[key.keyAsInt] = std::move(value);
    else
        throw ArgumentOutOfRangeError(Format(IncorrectKeyMessage, key, container));
}

int64_t WidgetUtils::SafeUnboxLong(const Value& value) {
    if (!value.IsInteger())
        throw InvalidCastError("Expected an integer, found " + value.KindName());
    return value.As<int64_t>();
}

bool WidgetUtils::ToBool(const Value& value) {
    return value.IsText() ? Parse<bool>(value.AsText()) : ToDouble(value) != 0;
}

double WidgetUtils::ToDouble(const Value& value) {
    if (value.IsNull() || value.IsBool())
        return value.AsOr(false);
    return value.IsText() ? Parse<double>(value.AsText()) : value.As<double>();
}

} // namespace Nuvo
