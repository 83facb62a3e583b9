#pragma once

#include "engine/math/rect.h"

namespace Engine {

/// A distance for each side of a rectangle. In data files, it is one number for all sides, "horizontal vertical" or
/// "left right top bottom".
struct RectOffset {
    float left = 0;
    float right = 0;
    float top = 0;
    float bottom = 0;

    constexpr float Horizontal() const { return left + right; }
    constexpr float Vertical() const { return top + bottom; }
    constexpr float Along(int axis) const { return axis == 0 ? Horizontal() : Vertical(); }
    /// Returns the distance on the side where a layout begins: the left for axis 0, and the top for axis 1.
    constexpr float Leading(int axis) const { return axis == 0 ? left : top; }

    constexpr Rect Shrink(const Rect& rect) const {
        return {rect.x + left, rect.y + bottom, rect.width - Horizontal(), rect.height - Vertical()};
    }

    constexpr RectOffset operator+(const RectOffset& other) const {
        return {left + other.left, right + other.right, top + other.top, bottom + other.bottom};
    }
    constexpr bool operator==(const RectOffset&) const = default;

    static void Describe(Fields<RectOffset>& fields);
};

} // namespace Engine
