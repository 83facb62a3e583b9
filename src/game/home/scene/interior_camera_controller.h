#pragma once

#include "game/home/scene/camera_constraints.h"
#include "game/home/scene/timed_curve.h"
#include "ui/camera/base_camera_controller.h"
#include "ui/camera/camera_event_controller.h"

namespace Pellory {

/// A delegate is notified of how far the player has dragged the camera beyond its bounds. `overscrollAmount` is
/// positive above the bounds and negative below them.
class IInteriorCameraControllerDelegate {
public:
    virtual ~IInteriorCameraControllerDelegate() = default;

    virtual void HandleVerticalOverscrollUpdate(float overscrollAmount) = 0;
    /// Runs when the camera has stopped beyond its bounds after a drag. Returns true if the delegate now moves the
    /// camera itself. Otherwise, the camera returns to its bounds.
    virtual bool HandleVerticalOverscrollEnd(float overscrollAmount) = 0;
};

/// The tilted orthographic camera of the home, and of the interiors in the city. It can zoom in on a target. After a
/// drag, it slows down gradually, and returns to its bounds if it has left them.
class InteriorCameraController final : public BaseCameraController, public ICameraEventController {
public:
    struct CameraTemplate {
        Quaternion Rotation() const { return Quaternion::Euler({angle, 0, 0}); }

        static void Describe(Fields<CameraTemplate>& fields);

        /// The height above the ground plane.
        float height = 0;
        float orthographicSize = 0;
        float angle = 0;
    };

    struct CameraSettings {
        static void Describe(Fields<CameraSettings>& fields);

        /// The factor by which the camera's speed is multiplied in each fixed update after a drag. Beyond the bounds,
        /// it is applied twice.
        float panFriction = 0.9f;
        /// The camera stops after a drag when the square of its speed isn't greater than this value.
        float panStopThreshold = 0.01f;
        float minZoomMultiplier = 0.75f;
        float maxZoomMultiplier = 1.5f;
        CameraTemplate unfocusedTemplate;
        CameraTemplate focusedTemplate;
        TimedCurve acquireFocus{0.25f};
        TimedCurve releaseFocus{0.25f};
        /// The timing of the camera's return to its bounds from the greatest possible overscroll. The return from a
        /// smaller overscroll takes proportionally less time.
        TimedCurve overscrollReturn{0.25f};
    };

    static constexpr const char* OVERSCROLL_RETURN_ANIMATION_ID = "home_overscroll_return";
    static constexpr const char* CAMERA_BOUNDS_ANIMATION_ID = "home_camera_bounds";
    static constexpr std::array MANAGED_ANIMATION_IDS{OVERSCROLL_RETURN_ANIMATION_ID, CAMERA_BOUNDS_ANIMATION_ID};

    void Pan(Vector2 fromScreenPosition, Vector2 toScreenPosition) override;
    void OnPanEnd(Vector2) override { isDragging = false; }
    void Zoom(float scale) override;
    void OnZoomComplete(float, bool) override {}

    bool IsFocused() const { return focused; }
    /// Moves the camera to the target. If `focus` is set, the camera stays there until `ReleaseCameraTarget` is called.
    /// Otherwise, the player can move it as soon as it has arrived.
    void SetCameraTarget(Ref<CameraFocusTarget> target, bool focus) override;
    void ReleaseCameraTarget() override;

    Event<>& OnPositionChanged() override { return onPositionChanged; }
    Event<>& OnFieldOfViewChanged() override { return onFieldOfViewChanged; }
    void SetDelegate(Handle<IInteriorCameraControllerDelegate> value) { delegate = std::move(value); }

    /// Shifts the area to which the camera is limited, so that its centre is at `forwardOffset` on the forward axis of
    /// the ground node. Returns a tween that moves the camera to this offset, too. The tween skips its first
    /// `skippedSeconds` seconds.
    Tween TranslateCameraBoundsOnForwardAxisWithAnimation(float forwardOffset, const TimedCurve& timing,
                                                          float skippedSeconds, bool resetHorizontalOffset);
    static void CompleteAllManagedAnimations();

    /// Returns where the camera must be to show `position` at this place on the screen. Also changes the camera's
    /// rotation and size, but doesn't move the camera.
    Vector3 LookAtPosition(bool isFocused, Vector3 position, const CameraTemplate& cameraTemplate,
                           Vector2 normalizedScreenPosition);
    Vector3 ConstrainToBounds(Vector3 position) const;
    Vector3 ConstrainToBoundsWithOverscroll(Vector3 position) const;
    Vector3 GetPanPositionWithOverscrollFromCameraPosition(Vector3 position) const;
    /// Returns the point of the ground plane that is shown at this screen position.
    Vector3 GetTargetPosition(Vector2 screenPosition) const;
    /// While the camera is focused on a room, its size is multiplied by this factor. Screens that are narrower than 3:4
    /// then all show the same width of the room. Wider screens show more, because the top and the bottom of the room
    /// would be cut off otherwise.
    static float GetAspectRatioScale();
    /// Returns the size of the camera while no target is focused, including the player's zoom. On a screen that is
    /// narrower in proportion than `Screen::designSize`, the size is greater, so that the same width of the home is
    /// visible.
    float UnfocusedSize() const;

    static void Describe(Fields<InteriorCameraController>& fields);

protected:
    void OnCreate() override;

private:
    struct CameraTweenState {
        Vector3 position;
        Quaternion rotation;
        float orthographicSize = 0;
    };

    void OnUpdate() override;
    void OnFixedUpdate() override;

    CameraTweenState Pose() const;
    void SetPose(const CameraTweenState& pose);
    CameraTweenState FocusedPose() const;
    CameraTweenState UnfocusedPose(Vector3 position) const;

    void FollowGestures();
    void SlowDownOrReturnToBounds();
    float VerticalOverscroll() const;
    void SpringBackFrom(Vector3 from, float distanceOutside);
    Tween StartTweenedMove(const char* id, Vector3 from, Vector3 to, const TimedCurve& timing);
    void EndTweenedMove();

    bool IsReleasing() const { return IsAnimating() && !focused; }
    void ForgetPreviousTarget();
    void PrepareFocusOn(const CameraFocusTarget& target);
    void StartFocusTransition(const char* sound);
    void StepFocusTransition();
    void FinishFocusTransition();
    void NotifyOfMovementAndZoom();

    Handle<SceneNode> initialTarget;
    CameraConstraints constraints;
    CameraSettings settings;
    Handle<IInteriorCameraControllerDelegate> delegate;
    Event<> onPositionChanged;
    Event<> onFieldOfViewChanged;

    /// Where the camera goes while no target is focused. Beyond the bounds, it follows this position only a part of the
    /// way.
    Vector3 unfocusedPosition;
    /// The way to the unfocused camera from the point on the ground at which it looks.
    Vector3 groundToCamera;
    /// The step by which a pan moves `unfocusedPosition`. After the pan, the steps become smaller and smaller.
    Vector3 panStep;
    bool isDragging = false;
    bool hasDraggedThisFrame = false;
    bool hasUnappliedPan = false;
    float zoomMultiplier = 1;
    bool zoomChanged = false;

    bool focused = false;
    Vector3 focusedPosition;
    float focusedZoomMultiplier = 1;
    bool isMovingToTarget = false;
    bool isLosingFocus = false;
    CameraTweenState startCameraTweenState;
    double cameraTweenStartTime = 0;

    bool isMovedByTween = false;
    bool cameraBoundsAnimationPlaying = false;
    std::optional<Vector3> prevCameraPosition;
    std::optional<float> prevOrthographicSize;
};

/// Gives the camera on its own node the same position and size as another camera.
class OrthographicCameraFollower final : public Component {
public:
    static void Describe(Fields<OrthographicCameraFollower>& fields);

protected:
    void OnCreate() override;

private:
    void OnLateUpdate() override;

    Handle<Camera> cameraToFollow;
    Handle<Camera> ownCamera;
};

} // namespace Pellory
