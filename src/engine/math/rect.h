#pragma once

#include "engine/math/vector.h"

namespace Engine {

/// An upright rectangle from its least corner. In data, "x y width height".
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

    /// The least edges are inside, the greatest are not.
    constexpr bool Contains(Vector2 point) const {
        return point.x >= x && point.x < XMax() && point.y >= y && point.y < YMax();
    }

    /// Touching is not overlapping.
    constexpr bool Overlaps(const Rect& other) const {
        return other.XMax() > x && other.x < XMax() && other.YMax() > y && other.y < YMax();
    }

    /// Of no size when the two do not overlap.
    Rect Intersection(const Rect& other) const;

    constexpr bool operator==(const Rect&) const = default;

    std::string ToString() const;
    static void Describe(Fields<Rect>& fields);
};

} // namespace Engine
