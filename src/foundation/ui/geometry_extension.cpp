#include "foundation/ui/geometry_extension.h"

#include "runtime/numeric.h"

namespace Nuvo {

bool Vector2Extension::PointInTriangle2D(Vector2 p, Vector2 a, Vector2 b, Vector2 c) {
    // `s` and `t` are two of the point's barycentric coordinates, multiplied by `doubleArea`.
    const float s = a.y * c.x - a.x * c.y + (c.y - a.y) * p.x + (a.x - c.x) * p.y;
    const float t = a.x * b.y - a.y * b.x + (a.y - b.y) * p.x + (b.x - a.x) * p.y;
    if ((s < 0) != (t < 0))
        return false;
    // This is negative if the corners are given clockwise.
    const float doubleArea = -b.y * c.x + a.y * (c.x - b.x) + a.x * (b.y - c.y) + b.x * c.y;
    return doubleArea < 0 ? s <= 0 && s + t >= doubleArea : s >= 0 && s + t <= doubleArea;
}

Rect RectExtension::CeilSize(const Rect& rect) {
    const Vector2 position = Vector2Int{FloorToInt(rect.x), FloorToInt(rect.y)}.ToFloat();
    const Vector2 size = Vector2Int{CeilToInt(rect.width), CeilToInt(rect.height)}.ToFloat();
    return {position.x, position.y, size.x, size.y};
}

// The ray's normal is the line through its origin at a right angle to it. Finds the point where `line` crosses this
// normal, and not the ray itself. Returns the point's positions on the normal and on `line`, as multiples of the length
// of `ray.direction` and of `lineDirection`.
std::optional<Vector2> Ray2DExtension::Intersection(const Ray2D& ray, std::span<const Vector2> line) {
    if (line.size() < 2)
        return std::nullopt;
    const Vector2 lineDirection = line[1] - line[0];
    const Vector2 toOrigin = ray.origin - line[0];
    const float divisor = Dot2(ray.direction, lineDirection);
    const bool neverCross = divisor == 0;
    if (neverCross)
        return std::nullopt;
    const float positionOnNormal = Det2(lineDirection, toOrigin) / divisor;
    const float positionOnLine = Dot2(toOrigin, ray.direction) / divisor;
    return Vector2{positionOnNormal, positionOnLine};
}

} // namespace Nuvo
