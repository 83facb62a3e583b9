/*
 * Connects a room in the home scene to the shared interior camera. A click gives the camera a
 * target with four callbacks, which run as the room gains and loses the focus; they switch the
 * room's colliders and fire its public events. A highlight on the navigation link only points the
 * camera at the room, without these callbacks. Subclasses decide through `ShouldRoomFocus` whether
 * a click may focus the room.
 */
#include "game/home/scene/abstract_room_controller.h"

#include "engine/camera/camera.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/canvas_group.h"
#include "engine/data/type_registry.h"
#include "engine/input/input.h"
#include "engine/physics/collider.h"
#include "game/home/scene/home_scene_layer_manager.h"
#include "game/home/scene/home_scene_references.h"
#include "runtime/fields.h"
#include "ui/camera/camera_focus_sources.h"
#include "ui/camera/camera_touch_handler.h"
#include "ui/navigation/navigation_link.h"

#include <algorithm>

namespace Pellory {
namespace {

InteriorCameraController& HomeCamera() {
    return *HomeSceneReferences::Instance().homeCamera;
}

template <class T>
void SetAllEnabled(const std::vector<Handle<T>>& components, bool enabled) {
    for (const Handle<T>& component : components)
        component->SetEnabled(enabled);
}

} // namespace

void AbstractRoomController::OnCreate() {
    // The canvas is optional. Its camera is assigned at run time, because it belongs to the scene
    // and not to the room.
    if (roomCanvas)
        roomCanvas->SetWorldCamera(HomeCamera().cameraComponent);
}

void AbstractRoomController::OnEnable() {
    if (roomNavigationLink)
        roomNavigationLink->highlighted.Observe({this, &AbstractRoomController::OnRoomHighlighted});
}

// Removes the same pair of object and method that `OnEnable` added, so a disabled room no longer
// moves the camera when its link is highlighted.
void AbstractRoomController::OnDisable() {
    if (roomNavigationLink)
        roomNavigationLink->highlighted.RemoveObservation({this, &AbstractRoomController::OnRoomHighlighted});
}

void AbstractRoomController::SetUIActive(bool active) {
    if (roomCanvas)
        roomCanvas->Node().SetActive(active);
}

void AbstractRoomController::EnableInteraction() {
    SetAllEnabled(roomTouchHandlers, true);
}

void AbstractRoomController::DisableInteraction() {
    SetAllEnabled(roomTouchHandlers, false);
}

void AbstractRoomController::EnableRoomColliders() {
    SetAllEnabled(boxColliders, true);
}

void AbstractRoomController::DisableRoomColliders() {
    SetAllEnabled(boxColliders, false);
}

void AbstractRoomController::SetUIOpacity(float alpha) {
    roomCanvasGroup->SetAlpha(alpha);
}

// `Normal` and `Focused` have the same effect: the touch handlers work and the canvas shows. Only
// `OutOfFocus` turns both off. The colliders aren't touched here, because they follow the camera
// callbacks instead.
void AbstractRoomController::OnFocusChanged(FocusState state) {
    const bool isUsable = state != FocusState::OutOfFocus;
    SetAllEnabled(roomTouchHandlers, isUsable);
    SetUIActive(isUsable);
}

/// `onFocused` never runs if the room can't get the focus.
void AbstractRoomController::OnRoomClickedWithCallback(Completion<> onFocused) {
    // Ends a running change of the floor first, because it moves the camera and may remove this room.
    if (HomeSceneLayerManager* floors = HomeSceneLayerManager::TryInstance())
        floors->EndActiveTweens();
    // Tested only now, because ending the tweens can change whether this room is active. Returning
    // here leaves the camera's target as it was.
    if (!IsActiveAndEnabled() || !ShouldRoomFocus() || !focusTargetSettings)
        return;
    // Listeners of `onRoomDidFocus` run before the caller's `onFocused`, so the caller finds their
    // work already started.
    const auto onDidGainFocus = [this, onFocused] {
        OnRoomDidFocus();
        onFocused();
    };
    const Ref<CameraFocusTarget> target = focusTargetSettings->GetCameraFocusTarget(
        {.onWillGainFocus = {this, &AbstractRoomController::OnRoomWillFocus},
         .onDidGainFocus = {this, onDidGainFocus},
         .onWillLoseFocus = {this, &AbstractRoomController::OnRoomWillLoseFocus},
         .onDidLoseFocus = {this, &AbstractRoomController::OnRoomDidLoseFocus}});
    HomeCamera().SetCameraTarget(target, /*focus=*/true);
}

// The target has no callbacks and doesn't ask for focus, so the colliders stay as they are and no
// focus event fires.
void AbstractRoomController::TargetCameraAtRoom() {
    HomeCamera().SetCameraTarget(focusTargetSettings->GetCameraFocusTarget(), /*focus=*/false);
}

void AbstractRoomController::OnRoomHighlighted() {
    const InteriorCameraController& camera = HomeCamera();
    const bool isTouched = std::ranges::any_of(Input::Pointers(), &Pointer::IsDown);
    // The callback gets no value, so the link's current state is read here. The camera moves only
    // if no pointer is down and it is neither focused nor animating; otherwise a highlight would
    // pull it away from the player's own gesture or from a room in focus.
    if (!isTouched && roomNavigationLink->highlighted.Val() && !camera.IsFocused() && !camera.IsAnimating())
        TargetCameraAtRoom();
}

// The colliders are off from here until `OnRoomWillLoseFocus`, and are switched before the event
// fires, so listeners already see the new state. An override that doesn't call this version must
// do both steps itself.
void AbstractRoomController::OnRoomWillFocus() {
    DisableRoomColliders();
    onRoomWillFocus.Invoke();
}

void AbstractRoomController::OnRoomWillLoseFocus() {
    EnableRoomColliders();
    onRoomWillLoseFocus.Invoke();
}

void AbstractRoomController::InvokeWithCamera(CameraFocusEvent& event) {
    InteriorCameraController& camera = HomeCamera();
    // The second argument is bound to the camera's `ReleaseCameraTarget`, so a listener can end
    // the focus without knowing the camera controller.
    event.Invoke(camera.cameraComponent, {&camera, &InteriorCameraController::ReleaseCameraTarget});
}

void AbstractRoomController::Describe(Fields<AbstractRoomController>& fields) {
    using Self = AbstractRoomController;
    fields.Add("roomCanvas", &Self::roomCanvas)
        .Add("roomCanvasGroup", &Self::roomCanvasGroup)
        .Add("boxColliders", &Self::boxColliders)
        .Add("roomTouchHandlers", &Self::roomTouchHandlers)
        .Add("focusTargetSettings", &Self::focusTargetSettings)
        .Add("roomNavigationLink", &Self::roomNavigationLink)
        .Add("onRoomWillFocus", &Self::onRoomWillFocus)
        .Add("onRoomWillLoseFocus", &Self::onRoomWillLoseFocus)
        .Add("onRoomDidFocus", &Self::onRoomDidFocus)
        .Add("onRoomDidLoseFocus", &Self::onRoomDidLoseFocus);
}

// Fills only what is still empty. A list that already has one entry is kept as it is, not
// completed from the node. The canvas, its group and the navigation link aren't searched for.
void AbstractRoomController::Wire(AbstractRoomController& room) {
    if (room.boxColliders.empty())
        room.boxColliders = room.Node().GetComponents<BoxCollider>();
    if (room.roomTouchHandlers.empty())
        room.roomTouchHandlers = room.Node().GetComponents<CameraTouchHandler>();
    if (!room.focusTargetSettings)
        room.focusTargetSettings = room.GetComponent<CameraFocusTargetBehaviour>();
}

// The class is abstract, so this registers its wiring step and a method name, but nothing that
// creates a room.
const Registration abstractRoomController([](TypeRegistry& types) {
    types.Wire(&AbstractRoomController::Wire).Method("OnRoomClicked", &AbstractRoomController::OnRoomClicked);
});

} // namespace Pellory
