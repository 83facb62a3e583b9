#pragma once

#include "engine/scene/component.h"
#include "observation/simple_observable.h"
#include "ui/camera/camera_focus_target.h"

namespace Engine {
class Camera;
}

namespace Nuvo {

/// Base of the components that control the camera of a scene. The player moves this camera by dragging, pinching and
/// tapping. Positions on the screen are in pixels.
class BaseCameraController : public Component {
public:
    static constexpr Vector2 normalizedScreenCenter{0.5f, 0.5f};
    static Vector2 ScreenCenter();

    SceneNode& CameraTransform() const;

    bool IsAnimating() const { return isAnimating; }
    /// Sets whether an animation is moving the camera. The observers of `animatingObservable` run first, so they still
    /// get the old value from `IsAnimating`.
    void SetIsAnimating(bool value);

    virtual void Pan(Vector2 fromScreenPosition, Vector2 toScreenPosition) = 0;
    virtual void OnPanEnd(Vector2 screenPosition) = 0;
    /// Zooms by one step of a pinch or of the mouse wheel. `scale` is the factor of this step, and exceeds 1 when the
    /// fingers move apart.
    virtual void Zoom(float scale) = 0;
    virtual void OnZoomComplete(float scale, bool successful) = 0;

    // `SetCameraTarget` sets `focusTarget`, and `ReleaseCameraTarget` clears it. Both run callbacks of the target. If
    // they are called while an animation moves the camera, the subclass must do the last steps when the animation ends:
    // run `onDidGainFocus` or `onDidLoseFocus` and, after a release, clear `focusTarget`.

    virtual void ReleaseCameraTarget();
    /// A subclass can use `focus`: if it is false, the camera needn't move away when the target is released.
    virtual void SetCameraTarget(Ref<CameraFocusTarget> newFocusTarget, bool focus);

    void PushCameraTarget(Ref<CameraFocusTarget> target);
    /// Removes the last target from the stack, and focuses on it. Throws `InvalidOperationError` if the stack is empty.
    void PopCameraTarget();
    void ClearCameraTargetStack() { focusTargetStack.clear(); }

    static void Describe(Fields<BaseCameraController>& fields);
    static void Wire(BaseCameraController& controller);

    /// The camera to control. If the XML doesn't set it, this is the camera on this node or beneath it.
    Handle<Camera> cameraComponent;
    SimpleObservable<bool> animatingObservable;
    Ref<CameraFocusTarget> focusTarget;

private:
    std::vector<Ref<CameraFocusTarget>> focusTargetStack;
    bool isAnimating = false;
};

} // namespace Nuvo
