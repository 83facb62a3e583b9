#include "foundation/ui/geometry_extension.h"

#include "runtime/numeric.h"

namespace Nuvo {

bool Vector2Extension::PointInTriangle2D(Vector2 p, Vector2 t0, Vector2 t1, Vector2 t3) {
    // `s` and `t` are the barycentric coordinates of the point, multiplied by twice the triangle's area.
    const float s = t0.y * t3.x - t0.x * t3.y + (t3.y - t0.y) * p.x + (t0.x - t3.x) * p.y;
    const float t = t0.x * t1.y - t0.y * t1.x + (t0.y - t1.y) * p.x + (t1.x - t0.x) * p.y;
    if ((s < 0) != (t < 0))
        return false;
    const float doubleArea = -t1.y * t3.x + t0.y * (t3.x - t1.x) + t0.x * (t1.y - t3.y) + t1.x * t3.y;
    return doubleArea < 0 ? s <= 0 && s + t >= doubleArea : s >= 0 && s + t <= doubleArea;
}

Rect RectExtension::CeilSize(const Rect& rect) {
    const Vector2 position = Vector2Int{FloorToInt(rect.x), FloorToInt(rect.y)}.ToFloat();
    const Vector2 size = Vector2Int{CeilToInt(rect.width), CeilToInt(rect.height)}.ToFloat();
    return {position.x, position.y, size.x, size.y};
}

std::optional<Vector2> Ray2DExtension::Intersection(const Ray2D& ray, std::span<const Vector2> line) {
    if (line.size() < 2)
        return std::nullopt;
    const Vector2 lineDirection = line[1] - line[0];
    const Vector2 toOrigin = ray.origin - line[0];
    const float divisor = Dot2(ray.direction, lineDirection);
    if (divisor == 0)
        return std::nullopt;
    const float distanceFromRay = Det2(lineDirection, toOrigin) / divisor;
    const float positionOnLine = Dot2(toOrigin, ray.direction) / divisor;
    return Vector2{distanceFromRay, positionOnLine};
}

} // namespace Nuvo
