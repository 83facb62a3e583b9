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

/// A room of the home, which turns a tap or a highlighted link into a move of the camera.
class AbstractRoomController : public Component {
public:
    using RoomClickEvent = SceneEvent<>;
    /// With the camera, and a call that makes it let go.
    using CameraFocusEvent = SceneEvent<Handle<Camera>, Callback<>>;

    void EnableUI() { SetUIActive(true); }
    void DisableUI() { SetUIActive(false); }
    void EnableInteraction();
    void DisableInteraction();
    void EnableRoomColliders();
    /// Lets taps through to the furniture.
    void DisableRoomColliders();
    void SetUIOpacity(float alpha);
    void OnFocusChanged(FocusState state);

    void OnRoomClicked() { OnRoomClickedWithCallback({}); }
    /// `onFocused` runs when the camera has arrived, and never if the room declines the focus.
    void OnRoomClickedWithCallback(Completion<> onFocused);
    /// Centres the camera on it without focusing.
    void TargetCameraAtRoom();

    static void Describe(Fields<AbstractRoomController>& fields);
    /// Takes the colliders, touch handlers and focus target of its own node, unless data names others.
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
    void OnRoomDidFocus() { Raise(onRoomDidFocus); }
    void OnRoomDidLoseFocus() { Raise(onRoomDidLoseFocus); }
    static void Raise(CameraFocusEvent& event);
    void OnRoomHighlighted();

    Handle<Canvas> roomCanvas;
    Handle<CanvasGroup> roomCanvasGroup;
    std::vector<Handle<BoxCollider>> boxColliders;
    std::vector<Handle<CameraTouchHandler>> roomTouchHandlers;
    Handle<CameraFocusTargetBehaviour> focusTargetSettings;
    Handle<NavigationLink> roomNavigationLink;
};

} // namespace Pellory
