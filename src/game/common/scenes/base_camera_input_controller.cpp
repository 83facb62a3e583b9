/*
 * Turns taps, drags and pinches into calls to a camera controller. `OnEnable` creates the
 * recognizers, connects their state changes to `OnTap`, `OnSwipe` and `OnPinch`, and registers
 * them; `OnDisable` unregisters them. A tap passes several checks before a ray into the scene
 * finds the object that may take the focus, handle the touch, or both. Drags and pinches go to the
 * camera controller without such a search.
 */
#include "game/common/scenes/base_camera_input_controller.h"

#include "engine/camera/camera.h"
#include "engine/data/type_registry.h"
#include "engine/input/gestures.h"
#include "game/common/scenes/persistent_reference_singleton.h"
#include "runtime/fields.h"
#include "ui/camera/camera_focus_target_component.h"
#include "ui/camera/camera_touch_handler.h"

#include <algorithm>

namespace Pellory {
namespace {

/// Makes every raycast target of the interface capture touches, even if it isn't a control, so that these touches don't
/// move the camera.
std::optional<bool> EveryPartOfInterfaceCapturesTouches(const SceneNode&) {
    return true;
}

// A handler on the node itself takes precedence over the link to a parent's handler. The result is
// null if the node has neither.
Handle<CameraTouchHandler> TouchHandlerOf(const SceneNode& node) {
    if (const Handle<CameraTouchHandler> ownHandler = node.GetComponent<CameraTouchHandler>())
        return ownHandler;
    const Handle<ParentCameraTouchHandler> linkToParent = node.GetComponent<ParentCameraTouchHandler>();
    return linkToParent ? linkToParent->ParentHandler() : nullptr;
}

} // namespace

void BaseCameraInputController::OnEnable() {
    // A controller that is already assigned is kept, so it may be on another node.
    if (!cameraController)
        cameraController = GetComponent<BaseCameraController>();

    // Each activation gets new recognizers, so no gesture state or callback carries over from an
    // earlier one.
    tapGesture = New<TapRecognizer>();
    panGesture = New<PanRecognizer>();
    scaleGesture = New<PinchRecognizer>();
    tapGesture->onStateChanged.Add({this, [this] { OnTap(*tapGesture); }});
    panGesture->onStateChanged.Add({this, [this] { OnSwipe(*panGesture); }});
    scaleGesture->onStateChanged.Add({this, [this] { OnPinch(*scaleGesture); }});
    // The settings are copied here, so a later change to these fields has no effect until the
    // component is enabled again.
    scaleGesture->zoomSpeed = zoomSpeed;
    scaleGesture->thresholdUnits = thresholdUnits;
    // Lets one movement of two fingers zoom and pan together.
    scaleGesture->AllowSimultaneous(*panGesture);

    Gestures::Add(tapGesture);
    Gestures::Add(panGesture);
    Gestures::Add(scaleGesture);
    // The camera ignores touches that begin on a raycast target of the interface.
    Gestures::SetCaptureRule(&EveryPartOfInterfaceCapturesTouches);
}

void BaseCameraInputController::OnDisable() {
    Gestures::Remove(tapGesture);
    Gestures::Remove(scaleGesture);
    Gestures::Remove(panGesture);
}

Handle<Collider> BaseCameraInputController::GetUiHitCollider2D(Vector2 inputPosition) const {
    const PersistentReferenceSingleton* references = PersistentReferenceSingleton::TryInstance();
    // Without this camera, no tap counts as a hit on the interface, and `OnTap` goes on to the
    // scene.
    if (!references || !references->uiCamera)
        return nullptr;
    const Ray ray = references->uiCamera->ScreenPointToRay(inputPosition);
    // The camera of the interface is orthographic and looks straight ahead, so this only tests one point.
    const std::optional<RaycastHit> hit = Physics::Raycast2D(ray.origin.XY(), ray.direction.XY());
    return hit ? hit->collider : nullptr;
}

void BaseCameraInputController::OnTap(const TapRecognizer& gesture) {
    if (gesture.State() != GestureState::Ended || gesture.Touches().empty())
        return;
    // This comes before the checks for animation and interface, so the pending release also works
    // while the camera is moving or when the tap is on an interface collider. The tap is used up
    // and doesn't reach the object below it.
    if (releaseOnTap) {
        cameraController->ReleaseCameraTarget();
        releaseOnTap = false;
        return;
    }
    // Such taps are dropped completely: they don't release the current focus either.
    if (cameraController->IsAnimating() || GetUiHitCollider2D(gesture.Focus()))
        return;

    const Ray ray = cameraController->cameraComponent->ScreenPointToRay(gesture.Focus());
    if (const std::optional<RaycastHit> hit = Physics::Raycast(ray)) {
        const Ref<SceneNode> node = &hit->collider->Node();
        // Both calls are made before the results are checked. Joined directly with `||`, a
        // successful focus would skip the touch handler.
        const bool isFocused = FocusOn(*node, hit->point);
        const bool isHandled = CallTouchHandler(*node, hit->point);
        if (isFocused || isHandled)
            return;
    }
    // Reached if the ray hits nothing, and also if it hits an object that neither takes the focus
    // nor handles the touch.
    cameraController->ReleaseCameraTarget();
}

bool BaseCameraInputController::FocusOn(const SceneNode& node, Vector3 point) {
    const Handle<BaseCameraFocusTargetComponent> focusable = node.GetComponent<BaseCameraFocusTargetComponent>();
    if (!focusable)
        return false;
    // Gives the focus target a way to end the focus itself, without knowing this component.
    const Callback<> releaseFocus{cameraController, &BaseCameraController::ReleaseCameraTarget};
    const Ref<CameraFocusTarget> target = focusable->GetFocusTarget(cameraController->cameraComponent, releaseFocus,
                                                                    /*animated=*/true, /*tappedPoint=*/point);
    cameraController->SetCameraTarget(target, /*focus=*/true);
    return true;
}

bool BaseCameraInputController::CallTouchHandler(const SceneNode& node, Vector3 point) {
    // The `Ref` keeps the handler alive until both events have run, even if a listener of the
    // first one destroys its node. A disabled handler counts as no reaction, so the tap can still
    // release the focus.
    const Ref<CameraTouchHandler> handler = TouchHandlerOf(node).Lock();
    if (!handler || !handler->IsActiveAndEnabled())
        return false;
    handler->onTouch.Invoke();
    handler->onTouchWithContext.Invoke(cameraController, point);
    return true;
}

void BaseCameraInputController::OnSwipe(const PanRecognizer& gesture) {
    if (gesture.Touches().empty())
        return;
    const auto hasJustBegun = [](const Pointer& touch) { return touch.phase == PointerPhase::Began; };
    switch (gesture.State()) {
    case GestureState::Possible:
        // A new touch stops a camera that is still gliding.
        if (std::ranges::all_of(gesture.Touches(), hasJustBegun))
            cameraController->Pan(gesture.Focus(), gesture.Focus());
        break;
    case GestureState::Began: break;
    // `Pan` takes the previous and the current position. With the focus at (110, 50) and a delta
    // of (10, 0), the camera pans from (100, 50) to (110, 50).
    case GestureState::Executing: cameraController->Pan(gesture.Focus() - gesture.Delta(), gesture.Focus()); break;
    // A failed drag has to finish the pan as well, because earlier steps may already have moved
    // the camera.
    case GestureState::Ended:
    case GestureState::Failed: cameraController->OnPanEnd(gesture.Focus()); break;
    }
}

// Each step passes its multiplier to `Zoom`. The end is reported once the gesture has ended or
// failed, and the second argument tells these apart: true only if it ended normally.
void BaseCameraInputController::OnPinch(const PinchRecognizer& gesture) {
    if (gesture.State() == GestureState::Executing)
        cameraController->Zoom(gesture.ScaleMultiplier());
    else if (gesture.State() == GestureState::Ended || gesture.State() == GestureState::Failed)
        cameraController->OnZoomComplete(gesture.ScaleMultiplier(), gesture.State() == GestureState::Ended);
}

// The recognizers are left out because `OnEnable` creates them anew.
void BaseCameraInputController::Describe(Fields<BaseCameraInputController>& fields) {
    fields.Add("cameraController", &BaseCameraInputController::cameraController)
        .Add("zoomSpeed", &BaseCameraInputController::zoomSpeed)
        .Add("thresholdUnits", &BaseCameraInputController::thresholdUnits)
        .Add("releaseOnTap", &BaseCameraInputController::releaseOnTap);
}

const Registration baseCameraInputController([](TypeRegistry& types) { types.Add<BaseCameraInputController>(); });

} // namespace Pellory
