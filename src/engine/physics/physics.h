#pragma once

#include "engine/physics/collider.h"

namespace Engine {

struct RaycastHit {
    Handle<Collider> collider;
    Vector3 point;
    float distance = 0;
};

/// Finds the nearest enabled collider along a ray. The two kinds of collider never meet the other's rays.
class Physics {
public:
    /// Passes through a box that the ray starts in.
    static std::optional<RaycastHit> Raycast(const Ray& ray);
    /// Hits a rectangle that it starts in. Without a direction, it tests the origin alone.
    static std::optional<RaycastHit> Raycast2D(Vector2 origin, Vector2 direction = {});
};

} // namespace Engine
