#pragma once

#include "engine/math/color.h"
#include "engine/math/vector.h"
#include "runtime/format.h"
#include "runtime/text.h"

namespace Engine {
class SceneNode;
}

namespace Nuvo {

/// For developers at work; the game itself calls none of it.
class DebugUtility {
public:
    /// As in "/Root/Leaf".
    static std::string GetPathInHierarchy(const SceneNode& node);

    /// These two draw `DebugLines`.
    static void DrawDebugQuad(Vector3 bl, Vector3 br, Vector3 tl, Vector3 tr, Color col, float debugDrawInterval);
    static void Debug3DAsterisk(Vector3 origin, float radius, Color col, float debugDrawInterval);

    /// Straight to the console, inside a colour tag.
    static void DebugLogColored(std::string_view msg, std::string_view color);

    /// For any sequence. A missing element reads "null".
    template <class Range>
    static std::string ConvertListToString(const Range& list, std::string_view separator) {
        std::vector<std::string> texts;
        for (const auto& item : list) {
            const Value value = ToFormatArgument(item);
            texts.push_back(value.IsNull() ? "null" : value.ToString());
        }
        return Join(texts, separator);
    }

    /// So does a missing list.
    template <class Range>
    static std::string ConvertListToString(const std::optional<Range>& list, std::string_view separator) {
        return list ? ConvertListToString(*list, separator) : "null";
    }
};

} // namespace Nuvo
