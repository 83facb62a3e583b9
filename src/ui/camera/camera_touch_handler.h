#pragma once

#include "engine/input/handlers.h"
#include "engine/scene/component.h"
#include "engine/scene/scene_event.h"

namespace Nuvo {

class BaseCameraController;

/// Raises its events when the player taps the collider on this component's node.
class CameraTouchHandler final : public Component {
public:
    static void Describe(Fields<CameraTouchHandler>& fields);

    SceneEvent<> onTouch{this};
    /// The arguments are the controller of the camera, and the point that was tapped.
    SceneEvent<Handle<BaseCameraController>, Vector3> onTouchWithContext{this};
};

/// Forwards taps on the collider of its node to the nearest `CameraTouchHandler` among the node's ancestors.
class ParentCameraTouchHandler final : public Component {
public:
    /// Returns the handler that receives the taps, or null if no ancestor has one. Only the first call searches for it.
    Handle<CameraTouchHandler> ParentHandler();

private:
    std::optional<Handle<CameraTouchHandler>> parentHandler;
};

/// Moves the camera when the player drags a control beneath this component's node, as a list scrolls when the player
/// drags a button in it. Drags that don't begin on a control need no handler.
class CameraDragHandler final : public Component, public IDragHandler {
public:
    void OnBeginDrag(const PointerEvent& event) override;
    void OnDrag(const PointerEvent& event) override;
    void OnEndDrag(const PointerEvent& event) override;

    static void Describe(Fields<CameraDragHandler>& fields);

private:
    Handle<BaseCameraController> camera;
};

} // namespace Nuvo
