#pragma once

#include "runtime/enum_names.h"

namespace Engine {

/// Where content is placed in a rectangle that is larger than the content.
NAMED_ENUM(Alignment, TopLeft, Top, TopRight, Left, Center, Right, BottomLeft, Bottom, BottomRight);

/// Returns the fraction of the unused space that lies before the content: to its left for axis 0, and above it for axis
/// 1.
constexpr float AlignmentAlong(Alignment alignment, int axis) {
    const int index = static_cast<int>(alignment);
    return (axis == 0 ? index % 3 : index / 3) * 0.5f;
}

} // namespace Engine
