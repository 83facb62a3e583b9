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
    // This is the slab method. The ray is in the box while it is between the two planes of each axis. So it enters the
    // box with the last entry, and leaves it with the first exit.
    float enter = 0;
    float leave = INFINITY;
    for (int axis = 0; axis < 3; ++axis) {
        const float toMin = Min()[axis] - ray.origin[axis];
        const float toMax = Max()[axis] - ray.origin[axis];
        const float speed = ray.direction[axis];
        if (speed != 0) {
            enter = std::max(enter, std::min(toMin / speed, toMax / speed));
            leave = std::min(leave, std::max(toMin / speed, toMax / speed));
        } else if (toMin > 0 || toMax < 0) {
            return std::nullopt;
        }
    }
    return enter <= leave ? std::optional(enter) : std::nullopt;
}

} // namespace Engine
