/*
 * Adds colliders, a raycaster, a press trigger and two controls to the given registry.
 */
#include "engine/controls/control_types.h"

#include "engine/controls/button.h"
#include "engine/data/type_registry.h"
#include "engine/input/press_trigger.h"
#include "engine/physics/collider.h"
#include "engine/physics/physics_raycaster.h"

namespace Engine {

void RegisterControlTypes(TypeRegistry& registry) {
    registry.Add<BoxCollider>().Add<BoxCollider2D>().Add<PhysicsRaycaster>().Add<PressTrigger>();
    // `Method` belongs to `Selectable` here, so it comes before `Button` is added.
    registry.Add<Selectable>().Method("SetInteractable", &Selectable::SetInteractable).Add<Button>();
}

} // namespace Engine
