#pragma once

#include "runtime/enum_names.h"

namespace Engine {

/// Where content sits in a rectangle that is larger than it.
NAMED_ENUM(Alignment, TopLeft, Top, TopRight, Left, Center, Right, BottomLeft, Bottom, BottomRight);

/// How much of the spare room lies before the content: to its left on axis 0, and above it on axis 1.
constexpr float AlignmentAlong(Alignment alignment, int axis) {
    const int index = static_cast<int>(alignment);
    return (axis == 0 ? index % 3 : index / 3) * 0.5f;
}

} // namespace Engine
