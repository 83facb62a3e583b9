#pragma once

#include "engine/tween/tween.h"
#include "game/home/scene/camera_constraints.h"
#include "game/realm/records/realm_range.h"
#include "game/realm/scene/realm_display_mode.h"
#include "game/realm/scene/realm_frustum_range.h"
#include "ui/camera/base_camera_controller.h"
#include "ui/camera/camera_event_controller.h"

namespace Pellory {

/// The camera over the city. It pans with inertia, stays within the map, goes to tiles and targets, and changes between
/// the tilted view and the minimap, which alone can be zoomed. What it sees decides what the realm scene shows.
class RealmCameraController final : public BaseCameraController, public ICameraEventController {
public:
    struct CameraSettings {
        static void Describe(Fields<CameraSettings>& fields);

        float height = 70;
        /// Downwards, in degrees; then the same on the minimap.
        float angle = 50;
        float orthoAngle = 90;
        /// What a frame leaves of the speed.
        float panFriction = 0.9f;
        float maxOrthoSizeInSegments = 12;
        float minOrthoSizeInSegments = 4;
    };

    struct OrthoSizeBounds {
        float minimum = 0;
        float maximum = 0;

        float Middle() const { return (minimum + maximum) / 2; }
    };

    // What it sees. Tiles may lie beyond the map.

    /// With `bound`, a tile left of the map or below it is moved to its edge.
    RealmCoordinate ScreenToRealmCoordinate(Vector2 screenPoint, bool bound = false) const;
    /// The tile in the middle of the screen.
    RealmCoordinate CurrentCenter() const { return ScreenToRealmCoordinate(ScreenCenter()); }
    /// The box round the tiles in the corners of the screen, as they are now.
    RealmRange CurrentRange() const;
    /// The same with a margin, as of the last `OnRealmRangeChanged`.
    RealmRange RenderRange() const { return renderRange; }
    const RealmFrustumRange& FrustumRange() const { return frustumRange; }
    /// Where the ground would be seen if it lay as far beneath this node as the camera is high, as its x and z.
    Vector2 NormalizedScreenToRealmPosition(Vector2 normalizedScreenPoint) const;
    /// From the bottom to the top of the screen, on the ground.
    float GetVisibleWorldHeight() const;

    /// Whether it is on a target that moves.
    bool IsFollowing() const;
    /// Whether its glide ends within that many world units.
    bool IsStoppingWithin(float stoppingDistance) const;
    /// Ahead of the tile beneath the camera itself, which a tilted camera does not look at.
    RealmCoordinate StoppingCoordinate() const;
    /// The tile that will be in the middle of the screen when its glide has ended.
    RealmCoordinate CenterAfterGlide() const;

    /// The next frame announces the position and the render range whether or not they have changed, and with
    /// `includeBounds` calculates the bounds anew.
    void SetRenderRangeDirty(bool includeBounds);

    Event<>& OnPositionChanged() override { return onPositionChanged; }
    /// Never raised, since the field of view is fixed.
    Event<>& OnFieldOfViewChanged() override { return onFieldOfViewChanged; }
    Event<> OnCameraBoundsChanged;
    Event<> OnCameraZoomCompleted;
    /// Another tile is in the middle of the screen.
    Event<> OnRealmRangeChanged;
    Event<> OnRealmFrustumChanged;

    // Moving it. While it is on a target, only the first two and a pan have an effect.

    /// Lets go of any target. `onWillTranslate` runs when the move begins, and `onDidTranslate` when it ends, unless
    /// another takes its place before.
    void MoveCameraToTarget(RealmCoordinate tile, bool animated, Completion<> onWillTranslate = {},
                            Completion<> onDidTranslate = {}, Vector2 screenPosition = normalizedScreenCenter);
    void ReleaseCameraTarget() override;
    void SetCameraTarget(Ref<CameraFocusTarget> newFocusTarget, bool focus) override;
    void TranslateToPosition(Vector3 position, Vector2 screenPosition, bool animated, Completion<> onWillTranslate = {},
                             Completion<> onDidTranslate = {});

    void Pan(Vector2 fromScreenPosition, Vector2 toScreenPosition) override;
    void OnPanEnd(Vector2) override {}
    void Zoom(float scale) override;
    void OnZoomComplete(float scale, bool successful) override;

    /// `onCameraModeChange` runs at the change of projection, with `animated`. An animated change is the tween that is
    /// returned; the caller sets `IsAnimating` for it.
    Tween ChangeRealmDisplayMode(RealmDisplayMode newMode, bool animated, std::optional<Vector3> targetPosition,
                                 Callback<void(bool)> onCameraModeChange);
    void ResetHeightAndTilt();

    /// Where the camera must be to show a position at that fraction of the screen.
    Vector3 LookAtPosition(Vector3 position, Vector2 normalizedScreenPosition) const;
    Vector3 LookAtCoordinate(RealmCoordinate coordinate, Vector2 normalizedScreenPosition) const;
    /// Above a point of the world, as high as it is.
    void SetCameraLocation(Vector3 position);
    float CameraHeight() const { return CameraTransform().Position().y; }
    void SetCameraHeight(float height);
    void CalculateCameraBounds();

    /// Keeps what is in the middle of the screen there.
    void SetTilt(float angle);
    float GetTilt() const { return CameraTransform().LocalEulerAngles().x; }

    float GetOrthographicSize() const;
    void SetOrthoGraphicSize(float orthographicSize, std::optional<Vector3> targetPosition, bool checkBounds);
    void MultiplyOrthographicScale(float scaleMultiplier, bool checkBounds);
    OrthoSizeBounds GetOrthoSizeBounds() const;
    /// At this size both projections show the same ground from straight above.
    float TransitionOrthoSize() const { return transitionOrthoSize; }
    /// From 0, the widest view, to 1, the closest.
    float ConvertZoomRatioToOrthoSize(float zoomRatio) const;
    /// -1 for a size beyond the bounds.
    float ConvertOrthoSizeToZoomRatio(float orthoSize) const;
    /// The player's last zoom on the way to the minimap.
    float GetTargetOrthoSize(bool isTransitioningToMinimap) const;

    static void Describe(Fields<RealmCameraController>& fields);

protected:
    void OnCreate() override;
    void DropReferences() override;

private:
    static constexpr float translationTweenTime = 0.3f;
    static constexpr float baseZoomDuration = 1;
    static constexpr float baseTiltDuration = 0.75f;

    void OnLateUpdate() override;

    const SceneNode& Ground() const { return constraints.GroundTransform(); }
    /// The point of the ground under a screen point.
    Vector3 GetTargetPosition(Vector2 screenPoint) const;
    Vector3 Bounded(Vector3 position) const;
    /// Moves the camera, and lets later pans start from there.
    void Place(Vector3 position);

    void FollowTarget();
    void Glide();
    void RefreshBounds();
    void AnnounceMoves();
    void UpdateRenderRange();
    void UpdateFrustum();

    void StartTranslation(Vector3 target);
    void ShowTranslation(float progress);
    void OnTranslationAnimationStart();
    void OnTranslationAnimationComplete();
    /// Takes a running translation to its end.
    void ResetAnimatedTranslationState();

    void SwitchProjection(bool isOrthographic, float orthographicSize);

    CameraConstraints constraints;
    CameraSettings settings;
    RealmDisplayMode displayMode = RealmDisplayMode::DEFAULT;

    Vector3 cameraMinBound;
    Vector3 cameraMaxBound;
    /// World units per frame.
    Vector3 panDelta;
    Vector3 panPosition;
    bool isFocused = false;

    Tween cameraMoveTweener;
    Completion<> onWillAnimateTranslation;
    Completion<> onDidAnimateTranslation;
    Vector3 animationStartPosition;
    Vector3 animationEndPosition;

    float orthoScale = 1;
    float transitionOrthoSize = 0;

    bool forceNotifyPositionChange = false;
    bool cameraBoundsDirty = false;
    RealmCoordinate lastCoordinate = RealmCoordinate::Empty();
    Vector3 lastPosition{-1, -1, -1};
    RealmRange renderRange;
    RealmFrustumRange frustumRange;
    Event<> onPositionChanged;
    Event<> onFieldOfViewChanged;
};

} // namespace Pellory
