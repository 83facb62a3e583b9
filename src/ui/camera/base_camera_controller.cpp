#include "ui/camera/base_camera_controller.h"

#include "engine/camera/camera.h"
#include "engine/render/screen.h"
#include "runtime/fields.h"

namespace Nuvo {

Vector2 BaseCameraController::ScreenCenter() {
    return Screen::Size().ToFloat().Scaled(normalizedScreenCenter);
}

SceneNode& BaseCameraController::CameraTransform() const {
    return cameraComponent->Node();
}

void BaseCameraController::SetIsAnimating(bool value) {
    if (value == isAnimating)
        return;
    // The observers run first, so they still get the old value from `IsAnimating`.
    animatingObservable.NotifyObservers(value);
    isAnimating = value;
}

void BaseCameraController::ReleaseCameraTarget() {
    const Ref<CameraFocusTarget> released = focusTarget;
    if (!released)
        return;
    released->onWillLoseFocus.InvokeIfSet();
    // During an animation, the subclass does the rest, usually when the animation ends.
    if (isAnimating)
        return;
    released->onDidLoseFocus.InvokeIfSet();
    focusTarget = nullptr;
}

void BaseCameraController::SetCameraTarget(Ref<CameraFocusTarget> newFocusTarget, bool /*focus*/) {
    focusTarget = newFocusTarget; // A subclass must take care of the previous target, and can use `focus`.
    if (!newFocusTarget)
        return;
    newFocusTarget->onWillGainFocus.InvokeIfSet();
    // During an animation, the subclass usually does this when the animation ends.
    if (!isAnimating)
        newFocusTarget->onDidGainFocus.InvokeIfSet();
}

void BaseCameraController::PushCameraTarget(Ref<CameraFocusTarget> target) {
    SetCameraTarget(target, /*focus=*/true);
    focusTargetStack.push_back(std::move(target));
}

void BaseCameraController::PopCameraTarget() {
    if (focusTargetStack.empty())
        throw InvalidOperationError("There is no camera target to pop");
    // Returns to the last target in the stack, and not to the one before it. The camera may have got other targets
    // since.
    const Ref<CameraFocusTarget> lastTarget = focusTargetStack.back();
    focusTargetStack.pop_back();
    if (lastTarget)
        SetCameraTarget(lastTarget, /*focus=*/true);
}

void BaseCameraController::Describe(Fields<BaseCameraController>& fields) {
    fields.Add("cameraComponent", &BaseCameraController::cameraComponent);
}

void BaseCameraController::Wire(BaseCameraController& controller) {
    if (!controller.cameraComponent)
        controller.cameraComponent = controller.GetComponentInChildren<Camera>(Inactive::Include);
}

} // namespace Nuvo
