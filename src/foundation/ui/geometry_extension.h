#pragma once

#include "engine/math/rect.h"

#include <optional>
#include <span>

namespace Nuvo {

class Vector3Extension {
public:
    static Vector3 Floor(Vector3 v) { return {std::floor(v.x), std::floor(v.y), std::floor(v.z)}; }
    static Vector3 Ceil(Vector3 v) { return {std::ceil(v.x), std::ceil(v.y), std::ceil(v.z)}; }
    /// The maximum wins where the bounds cross.
    static Vector3 Bound(Vector3 v, Vector3 min, Vector3 max) { return Vector3::Min(Vector3::Max(v, min), max); }

    template <class Function>
    static Vector3 Map(Vector3 v, Function function) {
        return {function(v.x), function(v.y), function(v.z)};
    }
};

class Vector2Extension {
public:
    /// With the corners anticlockwise, all of the edges count as inside.
    static bool PointInTriangle2D(Vector2 p, Vector2 t0, Vector2 t1, Vector2 t3);
};

class RectExtension {
public:
    static float Diagonal(const Rect& rect) { return rect.Size().Magnitude(); }
    /// Rounds the position down and the size up.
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

    /// Against the line through the first two points. Nothing when there are fewer, or the ray's
    /// direction is perpendicular to the line.
    static std::optional<Vector2> Intersection(const Ray2D& ray, std::span<const Vector2> line);
};

} // namespace Nuvo
