#pragma once

#include "engine/scene/component.h"
#include "engine/scene/scene_event.h"
#include "runtime/enum_names.h"

namespace Engine {
class BoxCollider;
class Camera;
class Canvas;
class CanvasGroup;
} // namespace Engine

namespace Nuvo {
class CameraFocusTargetBehaviour;
class CameraTouchHandler;
class NavigationLink;
} // namespace Nuvo

namespace Pellory {

NAMED_ENUM(FocusState, Normal, Focused, OutOfFocus);

/// A room in the home scene. The camera moves to the room when the player taps it or is guided to it.
class AbstractRoomController : public Component {
public:
    using RoomClickEvent = SceneEvent<>;
    /// The type of `onRoomDidFocus` and `onRoomDidLoseFocus`. The arguments are the camera, and a callback that ends
    /// the camera's focus on the room.
    using CameraFocusEvent = SceneEvent<Handle<Camera>, Callback<>>;

    void EnableUI() { SetUIActive(true); }
    void DisableUI() { SetUIActive(false); }
    void EnableInteraction();
    void DisableInteraction();
    void EnableRoomColliders();
    /// Lets the player tap the furniture in the room instead of the room itself.
    void DisableRoomColliders();
    void SetUIOpacity(float alpha);
    void OnFocusChanged(FocusState state);

    void OnRoomClicked() { OnRoomClickedWithCallback({}); }
    /// Focuses the room. `onFocused` runs when the camera's movement has ended. It never runs if the room can't be
    /// focused, or if the camera gets another target first.
    void OnRoomClickedWithCallback(Completion<> onFocused);
    /// Moves the camera to the room, but doesn't open the room's view.
    void TargetCameraAtRoom();

    static void Describe(Fields<AbstractRoomController>& fields);
    /// Finds the colliders, touch handlers and focus target on the room's own node, unless the scene's XML already sets
    /// them.
    static void Wire(AbstractRoomController& room);

    RoomClickEvent onRoomWillFocus{this};
    RoomClickEvent onRoomWillLoseFocus{this};
    CameraFocusEvent onRoomDidFocus{this};
    CameraFocusEvent onRoomDidLoseFocus{this};

protected:
    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;

    virtual bool ShouldRoomFocus() = 0;
    virtual void OnRoomWillFocus();
    virtual void OnRoomWillLoseFocus();

private:
    void SetUIActive(bool active);
    void OnRoomDidFocus() { InvokeWithCamera(onRoomDidFocus); }
    void OnRoomDidLoseFocus() { InvokeWithCamera(onRoomDidLoseFocus); }
    static void InvokeWithCamera(CameraFocusEvent& event);
    void OnRoomHighlighted();

    Handle<Canvas> roomCanvas;
    Handle<CanvasGroup> roomCanvasGroup;
    std::vector<Handle<BoxCollider>> boxColliders;
    std::vector<Handle<CameraTouchHandler>> roomTouchHandlers;
    Handle<CameraFocusTargetBehaviour> focusTargetSettings;
    Handle<NavigationLink> roomNavigationLink;
};

} // namespace Pellory
