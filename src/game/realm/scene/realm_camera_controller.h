#pragma once

#include "engine/tween/tween.h"
#include "game/home/scene/camera_constraints.h"
#include "game/realm/records/realm_range.h"
#include "game/realm/scene/realm_display_mode.h"
#include "game/realm/scene/realm_frustum_range.h"
#include "ui/camera/base_camera_controller.h"
#include "ui/camera/camera_event_controller.h"

namespace Pellory {

/// The camera over the city. It pans with inertia, moves to tiles and targets, and changes between the tilted view and
/// the minimap. Only the minimap can be zoomed.
class RealmCameraController final : public BaseCameraController, public ICameraEventController {
public:
    struct CameraSettings {
        static void Describe(Fields<CameraSettings>& fields);

        float height = 70;
        /// The angle by which the camera looks down, in degrees. `orthoAngle` is the angle for the minimap.
        float angle = 50;
        float orthoAngle = 90;
        /// The fraction of the gliding speed that remains after each frame.
        float panFriction = 0.9f;
        float maxOrthoSizeInSegments = 12;
        float minOrthoSizeInSegments = 4;
    };

    struct OrthoSizeBounds {
        float minimum = 0;
        float maximum = 0;

        float Middle() const { return (minimum + maximum) / 2; }
    };

    // The functions down to `CenterAfterGlide` tell which part of the city the camera sees, and whether the camera is
    // moving. The tiles that they return can be outside the map.

    /// Returns the tile at a point of the screen. With `clampToZero`, its coordinates are at least 0.
    RealmCoordinate ScreenToRealmCoordinate(Vector2 screenPoint, bool clampToZero = false) const;
    /// The tile in the middle of the screen.
    RealmCoordinate CurrentCenter() const { return ScreenToRealmCoordinate(ScreenCenter()); }
    /// The smallest range of tiles that contains the four corners of the screen.
    RealmRange CurrentRange() const;
    /// The tiles of `CurrentRange` with a margin around them. Updated before each `OnRealmRangeChanged`.
    RealmRange RenderRange() const { return renderRange; }
    const RealmFrustumRange& FrustumRange() const { return frustumRange; }
    /// Returns the x and z of the ground at a point of the screen. Assumes that the camera stands at the position of
    /// this node, and that the ground is at the height 0.
    Vector2 NormalizedScreenToRealmPosition(Vector2 normalizedScreenPoint) const;
    /// The distance on the ground between the bottom and the top of the screen, in world units.
    float GetVisibleWorldHeight() const;

    /// Whether the camera is focused on a target that moves.
    bool IsFollowing() const;
    /// Whether the camera will glide by at most `stoppingDistance` world units before it stops.
    bool IsStoppingWithin(float stoppingDistance) const;
    /// Returns a tile a little ahead of the camera, in the direction in which it glides after a drag. To get the tile
    /// where the camera will stop, call `CenterAfterGlide` instead.
    RealmCoordinate StoppingCoordinate() const;
    /// The tile that will be in the middle of the screen when the camera has stopped gliding. If the edge of the map
    /// stops the camera earlier, this tile is too far ahead.
    RealmCoordinate CenterAfterGlide() const;

    /// Makes the camera raise `OnPositionChanged` and `OnRealmRangeChanged` in its next update, even if nothing has
    /// changed. With `includePositionBounds`, it also calculates its bounds again.
    void SetRenderRangeDirty(bool includePositionBounds);

    Event<>& OnPositionChanged() override { return onPositionChanged; }
    /// This event is never raised, because the field of view is fixed.
    Event<>& OnFieldOfViewChanged() override { return onFieldOfViewChanged; }
    Event<> OnCameraBoundsChanged;
    Event<> OnCameraZoomCompleted;
    /// Raised when another tile is in the middle of the screen. Also raised after a new touch, when the camera stops,
    /// and after `SetRenderRangeDirty`.
    Event<> OnRealmRangeChanged;
    Event<> OnRealmFrustumChanged;

    // The functions down to `OnZoomComplete` move or zoom the camera. While it is focused on a target, only
    // `MoveCameraToTarget`, `ReleaseCameraTarget` and `Pan` have an effect on it.

    /// Releases the current target and moves the camera to the tile. `onWillTranslate` runs when the move begins, and
    /// `onDidTranslate` when it ends. If another move replaces this one, `onDidTranslate` doesn't run.
    void MoveCameraToTarget(RealmCoordinate tile, bool animated, Completion<> onWillTranslate = {},
                            Completion<> onDidTranslate = {}, Vector2 screenPosition = normalizedScreenCenter);
    void ReleaseCameraTarget() override;
    void SetCameraTarget(Ref<CameraFocusTarget> newFocusTarget, bool focus) override;
    void TranslateToPosition(Vector3 position, Vector2 screenPosition, bool animated, Completion<> onWillTranslate = {},
                             Completion<> onDidTranslate = {});

    void Pan(Vector2 fromScreenPosition, Vector2 toScreenPosition) override;
    void OnPanEnd(Vector2) override { isDragging = false; }
    void Zoom(float scale) override;
    void OnZoomComplete(float scale, bool successful) override;

    /// Changes to the tilted view or the minimap. `targetPosition` has no effect without an animation. If `animated` is
    /// true, the returned tween makes the change, and the caller must keep `IsAnimating` set until the tween ends.
    /// `onProjectionSwitched(animated)` runs when the camera switches between perspective and orthographic projection.
    Tween ChangeRealmDisplayMode(RealmDisplayMode newMode, bool animated, std::optional<Vector3> targetPosition,
                                 Callback<void(bool)> onProjectionSwitched);
    void ResetHeightAndTilt();

    /// Returns where the camera must be so that `position` appears at a certain point of the screen. This point is
    /// given as fractions of the screen's size.
    Vector3 LookAtPosition(Vector3 position, Vector2 normalizedScreenPosition) const;
    Vector3 LookAtCoordinate(RealmCoordinate coordinate, Vector2 normalizedScreenPosition) const;
    /// Moves the camera above a position, without changing its height.
    void SetCameraLocation(Vector3 position);
    float CameraHeight() const { return CameraTransform().Position().y; }
    void SetCameraHeight(float height);
    void CalculateCameraBounds();

    /// Changes the angle by which the camera looks down. The point in the middle of the screen stays there, as far as
    /// the camera's bounds allow it.
    void SetTilt(float angle);
    float GetTilt() const { return CameraTransform().LocalEulerAngles().x; }

    float GetOrthographicSize() const;
    void SetOrthoGraphicSize(float orthographicSize, std::optional<Vector3> cameraPosition, bool checkBounds);
    void MultiplyOrthographicScale(float scaleMultiplier, bool checkBounds);
    OrthoSizeBounds GetOrthoSizeBounds() const;
    /// The minimap has an orthographic projection, and the normal view has perspective. At this orthographic size, both
    /// projections show the same ground from straight above.
    float TransitionOrthoSize() const { return transitionOrthoSize; }
    /// Returns the orthographic size for a zoom ratio, which goes from 0 for the widest view to 1 for the closest.
    float ConvertZoomRatioToOrthoSize(float zoomRatio) const;
    /// Returns the zoom ratio for this size, or -1 if the size is outside `GetOrthoSizeBounds`.
    float ConvertOrthoSizeToZoomRatio(float orthoSize) const;
    /// Returns the camera's orthographic size after an animated change to the minimap or back to the normal view. For
    /// the minimap, this is the size to which the player last zoomed it, or at first the widest view. For the normal
    /// view, it is `TransitionOrthoSize`.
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
    /// Returns the point of the ground under a screen point.
    Vector3 GetTargetPosition(Vector2 screenPoint) const;
    Vector3 Bounded(Vector3 position) const;
    /// Moves the camera, and makes later pans start from there.
    void SetPanPosition(Vector3 position);

    void FollowTarget();
    void Glide();
    void RefreshBounds();
    void AnnounceMoves();
    void UpdateRenderRange();
    void UpdateFrustum();

    void StartTranslation(Vector3 endPosition);
    void ShowTranslation(float progress);
    void OnTranslationAnimationStart();
    void OnTranslationAnimationComplete();
    /// Ends an animated move. The camera jumps to its destination immediately.
    void ResetAnimatedTranslationState();

    void SwitchProjection(bool isOrthographic, float orthographicSize);

    CameraConstraints constraints;
    CameraSettings settings;
    RealmDisplayMode displayMode = RealmDisplayMode::DEFAULT;

    Vector3 cameraMinBound;
    Vector3 cameraMaxBound;
    /// How far the camera glides per frame, in world units.
    Vector3 panDelta;
    Vector3 panPosition;
    bool isDragging = false;
    bool hasDraggedThisFrame = false;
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
