#pragma once

#include "engine/math/vector.h"

namespace Engine {

/// An axis-aligned rectangle. `x` and `y` are its smallest coordinates. In data files, it is "x y width height".
struct Rect {
    float x = 0;
    float y = 0;
    float width = 0;
    float height = 0;

    static constexpr Rect FromMinMax(Vector2 min, Vector2 max) { return {min.x, min.y, max.x - min.x, max.y - min.y}; }

    constexpr float XMax() const { return x + width; }
    constexpr float YMax() const { return y + height; }
    constexpr Vector2 Min() const { return {x, y}; }
    constexpr Vector2 Max() const { return {XMax(), YMax()}; }
    constexpr Vector2 Size() const { return {width, height}; }
    constexpr Vector2 Center() const { return Min() + Size() / 2; }

    /// Whether the point is in the rectangle. Points on the edges at `x` and `y` count, but those on the opposite edges
    /// don't.
    constexpr bool Contains(Vector2 point) const {
        return point.x >= x && point.x < XMax() && point.y >= y && point.y < YMax();
    }

    /// Whether the rectangles overlap. Rectangles that only touch at their edges don't.
    constexpr bool Overlaps(const Rect& other) const {
        return other.XMax() > x && other.x < XMax() && other.YMax() > y && other.y < YMax();
    }

    /// Returns the area that both rectangles cover. It is empty if they don't overlap.
    Rect Intersection(const Rect& other) const;

    constexpr bool operator==(const Rect&) const = default;

    std::string ToString() const;
    static void Describe(Fields<Rect>& fields);
};

} // namespace Engine
