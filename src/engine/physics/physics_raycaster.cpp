/*
 * Finds the node under a screen point by casting a ray through each camera that has an enabled
 * `PhysicsRaycaster` and whose pixel area contains the point.
 */
#include "engine/physics/physics_raycaster.h"

#include "engine/camera/camera.h"
#include "engine/physics/physics.h"

namespace Engine {
namespace {

std::optional<RaycastHit> Cast(const Camera& camera, Vector2 screenPoint) {
    const Handle<PhysicsRaycaster> raycaster = camera.GetComponent<PhysicsRaycaster>();
    if (!raycaster || !raycaster->IsEnabled() || !camera.PixelRect().Contains(screenPoint))
        return std::nullopt;
    return Physics::Raycast(camera.ScreenPointToRay(screenPoint), camera.CullingMask());
}

} // namespace

PointerHit PhysicsRaycaster::HitAt(Vector2 screenPoint) {
    PointerHit front;
    for (const Handle<Camera>& camera : Camera::DrawOrder()) {
        // A hit through a later camera replaces an earlier one, even if it is farther away,
        // because draw order decides here.
        if (const std::optional<RaycastHit> hit = Cast(*camera, screenPoint))
            front = {&hit->collider->Node(), camera, hit->point};
    }
    return front;
}

} // namespace Engine
