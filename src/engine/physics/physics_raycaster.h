#pragma once

#include "engine/input/pointer_event.h"
#include "engine/scene/component.h"

namespace Engine {

/// On a camera's node: gives pointer events to the 3D colliders that the camera sees, behind all graphics.
class PhysicsRaycaster final : public Component {
public:
    /// Through the frontmost such camera that finds anything.
    static PointerHit HitAt(Vector2 screenPoint);
};

} // namespace Engine
