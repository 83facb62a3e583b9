#include "engine/camera/geometry.h"

#include <algorithm>

namespace Engine {

Plane Plane::Through(Vector3 point, Vector3 normal) {
    const Vector3 unit = normal.Normalized();
    return {unit, -unit.Dot(point)};
}

std::optional<float> Plane::Raycast(const Ray& ray) const {
    const float approach = ray.direction.Dot(normal);
    if (std::abs(approach) < 1e-7f)
        return std::nullopt;
    const float along = -(ray.origin.Dot(normal) + distance) / approach;
    return along >= 0 ? std::optional(along) : std::nullopt;
}

std::optional<float> Bounds::Raycast(const Ray& ray) const {
    float enter = 0;
    float leave = INFINITY;
    for (int axis = 0; axis < 3; ++axis) {
        const float toMin = Min()[axis] - ray.origin[axis];
        const float toMax = Max()[axis] - ray.origin[axis];
        const float step = ray.direction[axis];
        if (step != 0) {
            enter = std::max(enter, std::min(toMin / step, toMax / step));
            leave = std::min(leave, std::max(toMin / step, toMax / step));
        } else if (toMin > 0 || toMax < 0) {
            return std::nullopt;
        }
    }
    return enter <= leave ? std::optional(enter) : std::nullopt;
}

} // namespace Engine
