#pragma once

#include "engine/math/color.h"
#include "engine/math/vector.h"
#include "runtime/format.h"
#include "runtime/text.h"

namespace Engine {
class SceneNode;
}

namespace Nuvo {

/// Functions that help to find errors.
class DebugUtility {
public:
    /// Returns the names of all nodes from the root down to this one, as in "/Root/Leaf".
    static std::string GetPathInHierarchy(const SceneNode& node);

    /// This and the next function draw `DebugLines`. `debugDrawInterval` says for how many seconds they are shown.
    static void DrawDebugQuad(Vector3 bl, Vector3 br, Vector3 tl, Vector3 tr, Color col, float debugDrawInterval);
    static void Debug3DAsterisk(Vector3 origin, float radius, Color col, float debugDrawInterval);

    /// Writes a message to the `Console`, inside a tag for the colour. The loggers of `Logging` don't receive it.
    static void DebugLogColored(std::string_view msg, std::string_view color);

    /// Converts all items to texts, and joins them with the separator. Items that are null become "null".
    template <class Range>
    static std::string ConvertListToString(const Range& list, std::string_view separator) {
        std::vector<std::string> texts;
        for (const auto& item : list) {
            const Value value = ToFormatArgument(item);
            texts.push_back(value.IsNull() ? "null" : value.ToString());
        }
        return Join(texts, separator);
    }

    /// Does the same as the other `ConvertListToString` for an optional list. Returns "null" if there is no list.
    template <class Range>
    static std::string ConvertListToString(const std::optional<Range>& list, std::string_view separator) {
        return list ? ConvertListToString(*list, separator) : "null";
    }
};

} // namespace Nuvo
