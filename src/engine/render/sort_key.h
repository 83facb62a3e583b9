#pragma once

#include "runtime/namespaces.h"

#include <compare>

namespace Engine {

/// Orders what one camera draws; the greater is in front.
struct SortKey {
    auto operator<=>(const SortKey&) const = default;

    int layer = 0;
    int order = 0;
    /// The distance from the camera, negated.
    float nearness = 0;
};

} // namespace Engine
