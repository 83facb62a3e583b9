#pragma once

#include "engine/math/rect.h"

#include <optional>
#include <span>

namespace Nuvo {

class Vector3Extension {
public:
    static Vector3 Floor(Vector3 v) { return {std::floor(v.x), std::floor(v.y), std::floor(v.z)}; }
    static Vector3 Ceil(Vector3 v) { return {std::ceil(v.x), std::ceil(v.y), std::ceil(v.z)}; }
    /// Limits each coordinate to the range from `min` to `max`. If `min` is greater than `max`, the result is `max`.
    static Vector3 Bound(Vector3 v, Vector3 min, Vector3 max) { return Vector3::Min(Vector3::Max(v, min), max); }

    template <class Function>
    static Vector3 Map(Vector3 v, Function function) {
        return {function(v.x), function(v.y), function(v.z)};
    }
};

class Vector2Extension {
public:
    /// Whether the point is in the triangle. If the corners are given anticlockwise, points on the edges count as well.
    static bool PointInTriangle2D(Vector2 p, Vector2 a, Vector2 b, Vector2 c);
};

class RectExtension {
public:
    static float Diagonal(const Rect& rect) { return rect.Size().Magnitude(); }
    /// Rounds the position down and the size up to whole numbers.
    static Rect CeilSize(const Rect& rect);
};

struct Ray2D {
    Vector2 origin;
    Vector2 direction;
};

class Ray2DExtension {
public:
    static float Det2(Vector2 a, Vector2 b) { return Det2(a.x, b.x, a.y, b.y); }
    static float Det2(float x1, float x2, float y1, float y2) { return x1 * y2 - x2 * y1; }
    static float Dot2(Vector2 a, Vector2 b) { return a.Dot(b); }

    /// Finds the point where two lines cross: the line through the first two points of `line`, and the line through the
    /// ray's origin that is at a right angle to the ray.
    ///
    /// In the result, `x` is the distance of this point from the ray's origin, divided by the length of the ray's
    /// direction. It is positive to the right of the ray. `y` is the position on `line`, from 0 at the first point to 1
    /// at the second. Returns null if `line` has fewer than two points, or if the two lines are parallel.
    static std::optional<Vector2> Intersection(const Ray2D& ray, std::span<const Vector2> line);
};

} // namespace Nuvo
