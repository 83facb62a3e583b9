#pragma once

#include "engine/scene/component.h"
#include "observation/simple_observable.h"
#include "ui/camera/camera_focus_target.h"

namespace Engine {
class Camera;
}

namespace Nuvo {

/// A scene camera that the player drags, pinches and taps. Screen positions are in pixels.
class BaseCameraController : public Component {
public:
    static constexpr Vector2 normalizedScreenCenter{0.5f, 0.5f};
    static Vector2 ScreenCenter();

    SceneNode& CameraTransform() const;

    bool IsAnimating() const { return isAnimating; }
    /// Observers hear of a change before `IsAnimating` shows it.
    void SetIsAnimating(bool value);

    virtual void Pan(Vector2 fromScreenPosition, Vector2 toScreenPosition) = 0;
    virtual void OnPanEnd(Vector2 screenPosition) = 0;
    /// By the multiplier of one step of a pinch.
    virtual void Zoom(float scale) = 0;
    virtual void OnZoomComplete(float scale, bool successful) = 0;

    // While it is animating, these two run only the target's "will" callback. The subclass does the
    // rest when its animation ends.

    virtual void ReleaseCameraTarget();
    virtual void SetCameraTarget(Ref<CameraFocusTarget> newFocusTarget, bool focus);

    void PushCameraTarget(Ref<CameraFocusTarget> target);
    /// Focuses on the target that it takes off. Throws `InvalidOperationError` when there is none.
    void PopCameraTarget();
    void ClearCameraTargetStack() { focusTargetStack.clear(); }

    static void Describe(Fields<BaseCameraController>& fields);
    static void Wire(BaseCameraController& controller);

    /// The camera on or beneath its node, unless another is given.
    Handle<Camera> cameraComponent;
    SimpleObservable<bool> animatingObservable;
    Ref<CameraFocusTarget> focusTarget;

private:
    std::vector<Ref<CameraFocusTarget>> focusTargetStack;
    bool isAnimating = false;
};

} // namespace Nuvo
