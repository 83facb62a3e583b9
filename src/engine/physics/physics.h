#pragma once

#include "engine/physics/collider.h"

namespace Engine {

struct RaycastHit {
    Handle<Collider> collider;
    Vector3 point;
    float distance = 0;
};

/// Finds the nearest enabled collider along a ray. `Raycast` only finds a `BoxCollider`, and `Raycast2D` only a
/// `BoxCollider2D`.
class Physics {
public:
    /// Returns the first box that the ray enters, or null. A box in which the ray starts is ignored.
    static std::optional<RaycastHit> Raycast(const Ray& ray);
    /// Returns the first rectangle that the ray hits, or null. This can be a rectangle in which the ray starts. If
    /// `direction` is zero, only `origin` is tested.
    static std::optional<RaycastHit> Raycast2D(Vector2 origin, Vector2 direction = {});
};

} // namespace Engine
