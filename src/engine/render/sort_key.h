#pragma once

#include "runtime/namespaces.h"

#include <compare>

namespace Engine {

/// Determines the order in which one camera draws its objects. Those with a greater key are in front.
struct SortKey {
    auto operator<=>(const SortKey&) const = default;

    int layer = 0;
    int order = 0;
    /// The negative distance from the camera.
    float nearness = 0;
};

} // namespace Engine
