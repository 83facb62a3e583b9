#pragma once

#include "engine/scene/component.h"
#include "engine/scene/scene_event.h"

namespace Nuvo {

class BaseCameraController;

/// Hears taps on the collider of its node.
class CameraTouchHandler final : public Component {
public:
    static void Describe(Fields<CameraTouchHandler>& fields);

    SceneEvent<> onTouch{this};
    /// With the point that was hit.
    SceneEvent<Handle<BaseCameraController>, Vector3> onTouchWithContext{this};
};

/// Passes taps on the collider of its node to a handler further up.
class ParentCameraTouchHandler final : public Component {
public:
    /// Searched for once; may be null.
    Handle<CameraTouchHandler> ParentHandler();

private:
    std::optional<Handle<CameraTouchHandler>> parentHandler;
};

} // namespace Nuvo
