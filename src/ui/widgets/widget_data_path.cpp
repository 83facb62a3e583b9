/*
 * Converts paths between text and typed steps, and builds them up from single steps, other paths
 * or lists. The type of a step is guessed from its text only in `StringAsPath`; the `AppendToPath`
 * functions keep the type that they receive.
 */
#include "ui/widgets/widget_data_path.h"

namespace Nuvo {

std::vector<WidgetDataKey> WidgetDataPath::StringAsPath(std::string_view text) {
    std::vector<WidgetDataKey> steps;
    if (text.empty())
        return steps;
    for (const std::string& piece : Split(text, separator)) {
        // "items/3/name" becomes the key "items", the index 3 and the key "name".
        const std::optional<int32_t> index = TryParse<int32_t>(piece);
        steps.push_back(index ? WidgetDataKey(*index) : WidgetDataKey(piece));
    }
    return steps;
}

// The text doesn't show the type of a step: the `STRING` key "3" is also written as "3", which
// `StringAsPath` reads as an index.
std::string WidgetDataPath::PathAsString(const std::vector<WidgetDataKey>& steps) {
    std::vector<std::string> pieces;
    for (const WidgetDataKey& step : steps)
        pieces.push_back(step.keyType == WidgetDataKeyType::STRING ? step.keyAsString : std::to_string(step.keyAsInt));
    return Join(pieces, separator);
}

WidgetDataPath& WidgetDataPath::AppendToPath(WidgetDataKey step) {
    pathParts.push_back(std::move(step));
    return *this;
}

// `other` is a copy, so a path can be appended to itself.
WidgetDataPath& WidgetDataPath::AppendToPath(WidgetDataPath other) {
    pathParts.insert(pathParts.end(), other.begin(), other.end());
    return *this;
}

// If a step has the wrong type, the steps before it have already been added.
WidgetDataPath& WidgetDataPath::AppendToPath(const ListRef& steps) {
    for (const Value& step : steps) {
        if (step.IsText())
            pathParts.emplace_back(step.AsText());
        else if (step.Kind() == ValueKind::Int32)
            pathParts.emplace_back(step.As<int>());
        else
            throw ArgumentError("Data Path must be a list of strings or integers!");
    }
    return *this;
}

void WidgetDataPath::RemoveLast() {
    if (pathParts.empty())
        throw ArgumentOutOfRangeError("The path has no step to remove");
    pathParts.pop_back();
}

int32_t WidgetDataPath::GetHashCode() const {
    int32_t hash = 0;
    for (const WidgetDataKey& step : pathParts)
        hash = CombineHashes(hash, step);
    return hash;
}

} // namespace Nuvo
