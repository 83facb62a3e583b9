#pragma once

#include "game/home/scene/camera_constraints.h"
#include "game/home/scene/timed_curve.h"
#include "ui/camera/base_camera_controller.h"
#include "ui/camera/camera_event_controller.h"

namespace Pellory {

/// Hears how far the camera is dragged above its bounds, or with a negative amount below them.
class IInteriorCameraControllerDelegate {
public:
    virtual ~IInteriorCameraControllerDelegate() = default;

    virtual void HandleVerticalOverscrollUpdate(float overscrollAmount) = 0;
    /// True takes over, so that the camera does not spring back.
    virtual bool HandleVerticalOverscrollEnd(float overscrollAmount) = 0;
};

/// The tilted orthographic camera of the home and of the realm's interiors. It pans with inertia, springs back
/// from beyond its bounds, and moves in on a target.
class InteriorCameraController final : public BaseCameraController, public ICameraEventController {
public:
    struct CameraTemplate {
        Quaternion Rotation() const { return Quaternion::Euler({angle, 0, 0}); }

        static void Describe(Fields<CameraTemplate>& fields);

        /// Above the ground plane.
        float height = 0;
        float orthographicSize = 0;
        float angle = 0;
    };

    struct CameraSettings {
        static void Describe(Fields<CameraSettings>& fields);

        /// What a fixed step leaves of the speed.
        float panFriction = 0.9f;
        /// A squared speed, and a squared distance, below which the camera is at rest.
        float panStopThreshold = 0.01f;
        float minZoomMultiplier = 0.75f;
        float maxZoomMultiplier = 1.5f;
        CameraTemplate unfocusedTemplate;
        CameraTemplate focusedTemplate;
        TimedCurve acquireFocus{0.25f};
        TimedCurve releaseFocus{0.25f};
        /// From the greatest overscroll; a smaller one takes its share of the time.
        TimedCurve overscrollReturn{0.25f};
    };

    static constexpr const char* OVERSCROLL_RETURN_ANIMATION_ID = "home_overscroll_return";
    static constexpr const char* CAMERA_BOUNDS_ANIMATION_ID = "home_camera_bounds";
    static constexpr std::array MANAGED_ANIMATION_IDS{OVERSCROLL_RETURN_ANIMATION_ID, CAMERA_BOUNDS_ANIMATION_ID};

    void Pan(Vector2 fromScreenPosition, Vector2 toScreenPosition) override;
    void OnPanEnd(Vector2) override { isPanning = false; }
    void Zoom(float scale) override;
    void OnZoomComplete(float, bool) override {}

    bool IsFocused() const { return focused; }
    /// Without `focus` the camera only centres on the target. A focused one returns to where it was.
    void SetCameraTarget(Ref<CameraFocusTarget> target, bool focus) override;
    void ReleaseCameraTarget() override;

    Event<>& OnPositionChanged() override { return onPositionChanged; }
    Event<>& OnFieldOfViewChanged() override { return onFieldOfViewChanged; }
    void SetDelegate(Handle<IInteriorCameraControllerDelegate> value) { delegate = std::move(value); }

    /// Moves the bounds along the ground's forward axis, and the camera after them. The tween is playing already,
    /// from `startingPosition` in seconds.
    Tween TranslateCameraBoundsOnForwardAxisWithAnimation(float targetOffset, const TimedCurve& timing,
                                                          float startingPosition, bool resetHorizontalOffset);
    static void CompleteAllManagedAnimations();

    /// Where the camera must stand to show a position at that fraction of the screen. It keeps the template's
    /// rotation and size afterwards.
    Vector3 LookAtPosition(bool isFocused, Vector3 position, const CameraTemplate& cameraTemplate,
                           Vector2 normalizedScreenPosition);
    Vector3 ConstrainToBounds(Vector3 position) const;
    Vector3 ConstrainToBoundsWithOverscroll(Vector3 position) const;
    Vector3 GetPanPositionWithOverscrollFromCameraPosition(Vector3 position) const;
    /// The point of the ground that is shown there.
    Vector3 GetTargetPosition(Vector2 screenPosition) const;
    /// 1 on a 9:16 screen; it keeps the width that is seen the same on any other, up to 3:4. A wider one would cut off
    /// the top and the bottom of a room.
    static float GetAspectRatioScale();
    /// On any screen no less is seen than on the one that the HUD is designed for, so that it finds its room around the
    /// house.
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
    void Coast();
    float VerticalOverscroll() const;
    void SpringBack(Vector3 from, float distanceOutside);
    Tween StartManagedMove(const char* id, Vector3 from, Vector3 to, const TimedCurve& timing);
    void EndManagedMove();

    bool IsReleasing() const { return IsAnimating() && !focused; }
    void DropTarget();
    void AimAt(const CameraFocusTarget& target);
    void StartFocusTransition(const char* sound);
    void StepFocusTransition();
    void FinishFocusTransition();
    void CheckAndInvokeEventsIfNeeded();

    Handle<SceneNode> initialTarget;
    CameraConstraints constraints;
    CameraSettings settings;
    Handle<IInteriorCameraControllerDelegate> delegate;
    Event<> onPositionChanged;
    Event<> onFieldOfViewChanged;

    /// Where the camera would be if the bounds did not hold it back.
    Vector3 panPosition;
    /// From the point of the ground that it looks at to the camera.
    Vector3 panOffset;
    Vector3 panDelta;
    bool isPanning = false;
    bool hasPannedThisFrame = false;
    bool panUpdated = false;
    float zoomMultiplier = 1;
    bool zoomChanged = false;

    bool focused = false;
    Vector3 focusedPosition;
    float focusedZoomMultiplier = 1;
    bool startingFocus = false;
    bool releasingFocus = false;
    CameraTweenState startCameraTweenState;
    double cameraTweenStartTime = 0;

    bool managedAnimationPlaying = false;
    bool cameraBoundsAnimationPlaying = false;
    std::optional<Vector3> prevCameraPosition;
    std::optional<float> prevOrthographicSize;
};

/// Keeps the camera on its node in step with another.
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
