/*
 * Connects the general pointer logic of `LocationPointer` with a march inside a building. The base
 * class asks `FindCamera` for the camera and `GetTargetWorldPosition` for the target, and both go
 * through the controller found among the parents.
 */
#include "game/realm/scene/pointers/interior_pointer.h"

#include "engine/data/type_registry.h"
#include "game/home/scene/interior_camera_controller.h"
#include "game/realm/records/march.h"
#include "game/realm/scene/interior/multi_site_interior_agent_manager.h"
#include "game/realm/scene/interior/multi_site_interior_controller.h"
#include "runtime/fields.h"

namespace Pellory {

void InteriorPointer::UpdatePointer(const Ref<March>& newMarch, ILocationPointerManager& manager,
                                    const LocationPointerLook& look) {
    // Must be set first, because the base method may update the position at once and then asks for
    // this march's place.
    march = newMarch;
    LocationPointer::UpdatePointer(manager, look);
}

void InteriorPointer::OnDespawned() {
    // The base class stops observing the camera before the march is cleared.
    LocationPointer::OnDespawned();
    march = nullptr;
}

void InteriorPointer::OnClick() {
    if (const Handle<MultiSiteInteriorController> interior = Interior(); interior && march)
        interior->MoveCameraToMarch(march->Key());
}

Handle<BaseCameraController> InteriorPointer::FindCamera() const {
    const Handle<MultiSiteInteriorController> interior = Interior();
    return interior ? &interior->GetInteriorCamera() : nullptr;
}

Vector3 InteriorPointer::GetTargetWorldPosition() const {
    const Handle<MultiSiteInteriorController> interior = Interior();
    // Without a controller, a march or a known position, the target falls back to the world's
    // origin.
    return interior && march ? interior->GetAgentManager().GetWorldPositionOfMarch(march->Key()).value_or(Vector3())
                             : Vector3();
}

Handle<MultiSiteInteriorController> InteriorPointer::Interior() const {
    // Inactive parents count, too, so the lookup also works while the building is switched off.
    return GetComponentInParent<MultiSiteInteriorController>(Inactive::Include);
}

void InteriorPointer::Describe(Fields<InteriorPointer>& fields) {
    fields.Inherit<LocationPointer>();
}

const Registration interiorPointer([](TypeRegistry& types) { types.Add<InteriorPointer>(); });

} // namespace Pellory
