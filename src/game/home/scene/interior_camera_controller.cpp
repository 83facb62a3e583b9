#include "game/home/scene/interior_camera_controller.h"

#include "engine/camera/camera.h"
#include "engine/data/type_registry.h"
#include "engine/frame/frame_time.h"
#include "engine/render/screen.h"
#include "engine/tween/tweens.h"
#include "game/core/audio/audio_controller.h"
#include "runtime/fields.h"

namespace Pellory {
namespace {

constexpr float epsilon = 1e-4f;

/// Interpolates each component linearly, and normalizes the result. The rotations of the camera are similar, so the
/// shorter way between them need not be determined.
Quaternion Lerp(Quaternion from, Quaternion to, float t) {
    const auto interpolate = [&](float Quaternion::* part) {
        return std::lerp(from.*part, to.*part, std::clamp(t, 0.0f, 1.0f));
    };
    const Quaternion q{interpolate(&Quaternion::x), interpolate(&Quaternion::y), interpolate(&Quaternion::z),
                       interpolate(&Quaternion::w)};
    const float length = std::sqrt(q.x * q.x + q.y * q.y + q.z * q.z + q.w * q.w);
    return {q.x / length, q.y / length, q.z / length, q.w / length};
}

} // namespace

void InteriorCameraController::OnCreate() {
    const Vector3 target = initialTarget->Position();
    unfocusedPosition = LookAtPosition(/*isFocused=*/false, target, settings.unfocusedTemplate, normalizedScreenCenter);
    groundToCamera = unfocusedPosition - target;
    CameraTransform().SetPosition(unfocusedPosition);
}

void InteriorCameraController::OnUpdate() {
    // Stops the camera while the finger rests on the screen. `Pan` isn't called then, and the camera would repeat its
    // last movement.
    const bool hasDragged = std::exchange(hasDraggedThisFrame, false);
    if (isDragging && !hasDragged)
        panStep = {};
    if (!IsAnimating())
        FollowGestures();
    else if (!isMovedByTween)
        StepFocusTransition();
    NotifyOfMovementAndZoom();
}

void InteriorCameraController::OnFixedUpdate() {
    const float overscroll = VerticalOverscroll();
    if (!IsAnimating() && !isDragging)
        SlowDownOrReturnToBounds();
    if (!cameraBoundsAnimationPlaying && !focused && delegate)
        delegate->HandleVerticalOverscrollUpdate(overscroll);
}

void InteriorCameraController::NotifyOfMovementAndZoom() {
    const CameraTweenState pose = Pose();
    if (!prevCameraPosition || (pose.position - *prevCameraPosition).SqrMagnitude() > epsilon)
        onPositionChanged.Invoke();
    if (!prevOrthographicSize || std::abs(pose.orthographicSize - *prevOrthographicSize) > epsilon)
        onFieldOfViewChanged.Invoke();
    prevCameraPosition = pose.position;
    prevOrthographicSize = pose.orthographicSize;
}

float InteriorCameraController::GetAspectRatioScale() {
    const Vector2 screen = Screen::Size().ToFloat();
    // The scale is 1 for screens of 9:16. It doesn't become smaller for screens that are wider than 3:4.
    return std::max((9.0f / 16) / (screen.x / screen.y), 0.75f);
}

float InteriorCameraController::UnfocusedSize() const {
    const Vector2 screen = Screen::Size().ToFloat(), design = Screen::designSize.ToFloat();
    const float scale = std::max(design.x / design.y * screen.y / screen.x, 1.0f);
    return settings.unfocusedTemplate.orthographicSize * zoomMultiplier * scale;
}

Vector3 InteriorCameraController::GetTargetPosition(Vector2 screenPosition) const {
    return constraints.GetTargetPosition(cameraComponent->ScreenPointToRay(screenPosition));
}

/// Returns where the camera must be to show `position` at this point of the screen, even if that is beyond its bounds.
/// Changes the camera's rotation and size first, because `ScreenPointToRay` depends on them.
Vector3 InteriorCameraController::LookAtPosition(bool isFocused, Vector3 position, const CameraTemplate& cameraTemplate,
                                                 Vector2 normalizedScreenPosition) {
    CameraTransform().SetLocalRotation(cameraTemplate.Rotation());
    cameraComponent->SetOrthographicSize(
        isFocused ? cameraTemplate.orthographicSize * focusedZoomMultiplier * GetAspectRatioScale() : UnfocusedSize());
    const Ray ray = cameraComponent->ScreenPointToRay(Screen::Size().ToFloat().Scaled(normalizedScreenPosition));
    return constraints.ProjectedPosition(position, CameraTransform().Position(), ray, cameraTemplate.height);
}

Vector3 InteriorCameraController::ConstrainToBounds(Vector3 position) const {
    const SceneNode& ground = constraints.GroundTransform();
    const Vector3 onGround = ground.InverseTransformPoint(position - groundToCamera);
    return ground.TransformPoint(constraints.GetBounds().ClosestPoint(onGround)) + groundToCamera;
}

Vector3 InteriorCameraController::ConstrainToBoundsWithOverscroll(Vector3 position) const {
    const Vector3 inside = ConstrainToBounds(position);
    return inside + constraints.DampOverscroll(position - inside);
}

Vector3 InteriorCameraController::GetPanPositionWithOverscrollFromCameraPosition(Vector3 position) const {
    const Vector3 inside = ConstrainToBounds(position);
    return inside + constraints.UndampOverscroll(position - inside);
}

InteriorCameraController::CameraTweenState InteriorCameraController::Pose() const {
    return {CameraTransform().Position(), CameraTransform().LocalRotation(), cameraComponent->OrthographicSize()};
}

void InteriorCameraController::SetPose(const CameraTweenState& pose) {
    CameraTransform().SetPosition(pose.position);
    CameraTransform().SetLocalRotation(pose.rotation);
    cameraComponent->SetOrthographicSize(pose.orthographicSize);
}

InteriorCameraController::CameraTweenState InteriorCameraController::FocusedPose() const {
    const CameraTemplate& view = settings.focusedTemplate;
    return {focusedPosition, view.Rotation(), view.orthographicSize * focusedZoomMultiplier * GetAspectRatioScale()};
}

InteriorCameraController::CameraTweenState InteriorCameraController::UnfocusedPose(Vector3 position) const {
    const CameraTemplate& view = settings.unfocusedTemplate;
    return {position, view.Rotation(), UnfocusedSize()};
}

void InteriorCameraController::Pan(Vector2 fromScreenPosition, Vector2 toScreenPosition) {
    const bool wasReturningToBounds = Tweens::KillById(OVERSCROLL_RETURN_ANIMATION_ID) > 0;
    // The killed tween doesn't run its `OnComplete`.
    if (wasReturningToBounds)
        EndTweenedMove();
    // A focused camera doesn't follow the finger.
    if (!focused) {
        const Vector3 fromOnGround = GetTargetPosition(fromScreenPosition);
        const Vector3 toOnGround = GetTargetPosition(toScreenPosition);
        panStep = fromOnGround - toOnGround;
    }
    isDragging = true;
    hasDraggedThisFrame = true;
}

void InteriorCameraController::Zoom(float scale) {
    if (focused || isLosingFocus)
        return;
    zoomMultiplier = std::clamp(zoomMultiplier / scale, settings.minZoomMultiplier, settings.maxZoomMultiplier);
    zoomChanged = true;
}

void InteriorCameraController::FollowGestures() {
    if (zoomChanged && !focused) {
        zoomChanged = false;
        cameraComponent->SetOrthographicSize(UnfocusedSize());
    }
    if (isDragging && panStep.SqrMagnitude() > epsilon) {
        unfocusedPosition += panStep;
        hasUnappliedPan = true;
    }
    // `SlowDownOrReturnToBounds` sets this, too.
    if (hasUnappliedPan) {
        hasUnappliedPan = false;
        SetPose(UnfocusedPose(ConstrainToBoundsWithOverscroll(unfocusedPosition)));
    }
}

void InteriorCameraController::SlowDownOrReturnToBounds() {
    const Vector3 position = CameraTransform().Position();
    const Vector3 overshoot = position - ConstrainToBounds(position);
    const bool isOutside = overshoot.SqrMagnitude() > epsilon;
    if (panStep.SqrMagnitude() > settings.panStopThreshold) {
        panStep *= settings.panFriction;
        if (isOutside)
            panStep *= settings.panFriction;
        unfocusedPosition += panStep;
        hasUnappliedPan = true;
    }

    // Beyond its bounds, the camera follows `unfocusedPosition` only a part of the way.
    const Vector3 nextPosition = ConstrainToBoundsWithOverscroll(unfocusedPosition);
    const bool isStillMoving = (nextPosition - position).SqrMagnitude() > settings.panStopThreshold;
    const bool restsOutside = isOutside && !isStillMoving && !focused;
    if (!restsOutside)
        return;
    // The delegate can move the camera on to the next floor instead.
    const bool isMovedByDelegate = delegate && delegate->HandleVerticalOverscrollEnd(VerticalOverscroll());
    if (!isMovedByDelegate)
        SpringBackFrom(nextPosition, overshoot.Magnitude());
}

float InteriorCameraController::VerticalOverscroll() const {
    const Vector3 outside = unfocusedPosition - ConstrainToBounds(unfocusedPosition);
    // Counts a tiny overscroll as 0. The camera doesn't return to its bounds after it, so `delegate` would be notified
    // of this overscroll forever.
    return constraints.DampOverscroll(outside).SqrMagnitude() > epsilon ? outside.y : 0;
}

void InteriorCameraController::SpringBackFrom(Vector3 from, float distanceOutside) {
    AudioController::Play("home.camera.elastic");
    TimedCurve timing = settings.overscrollReturn;
    timing.duration *= std::min(distanceOutside / constraints.MaxOverscroll(), 1.0f);
    StartTweenedMove(OVERSCROLL_RETURN_ANIMATION_ID, from, ConstrainToBounds(unfocusedPosition), timing);
}

Tween InteriorCameraController::TranslateCameraBoundsOnForwardAxisWithAnimation(float forwardOffset,
                                                                                const TimedCurve& timing,
                                                                                float skippedSeconds,
                                                                                bool resetHorizontalOffset) {
    CompleteAllManagedAnimations();
    // Releases a focused target, because the camera moves away from it now. A focus transition isn't one of the managed
    // animations, so it is finished separately.
    ReleaseCameraTarget();
    const bool isFocusTransitionRunning = IsAnimating();
    if (isFocusTransitionRunning)
        FinishFocusTransition();

    const SceneNode& ground = constraints.GroundTransform();
    const Vector3 from = CameraTransform().Position();
    const Vector3 shownPointOnGround = ground.InverseTransformPoint(from - groundToCamera);
    const float horizontalOffset = shownPointOnGround.x - constraints.GetBounds().center.x;
    constraints.RecenterBounds({0, 0, forwardOffset});
    // The camera goes to the centre of the new bounds, but can keep its distance to the left or right of it.
    const Vector3 to =
        ground.TransformPoint({resetHorizontalOffset ? 0 : horizontalOffset, 0, forwardOffset}) + groundToCamera;

    cameraBoundsAnimationPlaying = true;
    const Tween move = StartTweenedMove(CAMERA_BOUNDS_ANIMATION_ID, from, to, timing);
    return skippedSeconds > 0 ? move.GoTo(skippedSeconds) : move;
}

void InteriorCameraController::CompleteAllManagedAnimations() {
    for (const char* id : MANAGED_ANIMATION_IDS)
        Tweens::CompleteById(id);
}

Tween InteriorCameraController::StartTweenedMove(const char* id, Vector3 from, Vector3 to, const TimedCurve& timing) {
    panStep = {};
    hasUnappliedPan = false;
    isMovedByTween = true;
    SetIsAnimating(true);
    const auto moveTo = [this](Vector3 position) {
        // A pan that interrupts the tween continues from `unfocusedPosition`. Beyond the bounds, this isn't the
        // camera's own position, because the camera only follows a part of the pan there.
        unfocusedPosition = GetPanPositionWithOverscrollFromCameraPosition(position);
        CameraTransform().SetPosition(position);
    };
    return timing.ApplyTo(Tweens::Between(from, to, timing.duration, {this, moveTo}))
        .WithId(id)
        .OnComplete({this, &InteriorCameraController::EndTweenedMove});
}

void InteriorCameraController::EndTweenedMove() {
    isMovedByTween = false;
    cameraBoundsAnimationPlaying = false;
    SetIsAnimating(false);
}

/// Without `focus`, the player can move the camera again as soon as it has arrived at the target.
void InteriorCameraController::SetCameraTarget(Ref<CameraFocusTarget> target, bool focus) {
    ForgetPreviousTarget();
    // Completes the camera's running animations before the movement to the target begins, because the end of an
    // animation stops every other movement.
    CompleteAllManagedAnimations();
    panStep = {};
    hasUnappliedPan = false;
    PrepareFocusOn(*target);

    isMovingToTarget = target->animated && Vector3::Distance(CameraTransform().Position(), focusedPosition) > epsilon;
    isLosingFocus = false;
    if (isMovingToTarget) {
        StartFocusTransition(/*sound=*/"home.room.zoom_in");
    } else {
        SetPose(FocusedPose());
        SetIsAnimating(false);
    }
    focused = focus;
    BaseCameraController::SetCameraTarget(std::move(target), focus);
}

void InteriorCameraController::ReleaseCameraTarget() {
    if (!std::exchange(focused, false) || isLosingFocus)
        return;
    isLosingFocus = true;
    StartFocusTransition(/*sound=*/"home.room.zoom_out");
    BaseCameraController::ReleaseCameraTarget();
}

void InteriorCameraController::ForgetPreviousTarget() {
    // If the target is already being released, `onWillLoseFocus` has already run.
    if (const Ref<CameraFocusTarget> target = focusTarget; target && !IsReleasing())
        target->onWillLoseFocus.InvokeIfSet();
    if (const Ref<CameraFocusTarget> target = std::exchange(focusTarget, nullptr))
        target->onDidLoseFocus.InvokeIfSet();
}

void InteriorCameraController::PrepareFocusOn(const CameraFocusTarget& target) {
    // `LookAtPosition` returns where the camera must be to show the target. It also rotates and scales the camera
    // according to the template, so the pose is restored at the end.
    const CameraTweenState currentPose = Pose();
    const Vector3 position = target.FocusPosition();
    focusedZoomMultiplier = target.zoomMultiplier;
    focusedPosition = LookAtPosition(/*isFocused=*/true, position, settings.focusedTemplate, target.screenPosition);
    // The camera's position without a focus. The camera goes there when the target is released, for example.
    unfocusedPosition = ConstrainToBounds(
        LookAtPosition(/*isFocused=*/false, position, settings.unfocusedTemplate, target.screenPosition));
    SetPose(currentPose);
}

void InteriorCameraController::StartFocusTransition(const char* sound) {
    AudioController::Play(sound);
    startCameraTweenState = Pose();
    cameraTweenStartTime = Time::GameTime();
    SetIsAnimating(true);
}

void InteriorCameraController::StepFocusTransition() {
    const TimedCurve& timing = focused ? settings.acquireFocus : settings.releaseFocus;
    const auto elapsed = static_cast<float>(Time::GameTime() - cameraTweenStartTime);
    if (elapsed >= timing.duration)
        return FinishFocusTransition();

    const CameraTweenState& start = startCameraTweenState;
    const CameraTweenState end = focused ? FocusedPose() : UnfocusedPose(unfocusedPosition);
    // The curve may exceed 1, so that the camera swings beyond its target. Only its position does this.
    const float eased = timing.curve.Evaluate(elapsed / timing.duration);
    SetPose({Vector3::LerpUnclamped(start.position, end.position, eased), Lerp(start.rotation, end.rotation, eased),
             std::lerp(start.orthographicSize, end.orthographicSize, std::clamp(eased, 0.0f, 1.0f))});
}

void InteriorCameraController::FinishFocusTransition() {
    SetPose(focused ? FocusedPose() : UnfocusedPose(unfocusedPosition));
    SetIsAnimating(false);
    // Updates the state before the callbacks run, because a callback may set another target.
    const Ref<CameraFocusTarget> target = focusTarget;
    const bool wasMovingToTarget = std::exchange(isMovingToTarget, false);
    const bool wasLosingFocus = std::exchange(isLosingFocus, false);
    if (wasLosingFocus)
        focusTarget = nullptr;
    if (target && wasMovingToTarget)
        target->onDidGainFocus.InvokeIfSet();
    if (target && wasLosingFocus)
        target->onDidLoseFocus.InvokeIfSet();
}

void InteriorCameraController::CameraTemplate::Describe(Fields<CameraTemplate>& fields) {
    fields.Add("height", &CameraTemplate::height)
        .Add("orthographicSize", &CameraTemplate::orthographicSize)
        .Add("angle", &CameraTemplate::angle);
}

void InteriorCameraController::CameraSettings::Describe(Fields<CameraSettings>& fields) {
    fields.Add("panFriction", &CameraSettings::panFriction)
        .Add("panStopThreshold", &CameraSettings::panStopThreshold)
        .Add("minZoomMultiplier", &CameraSettings::minZoomMultiplier)
        .Add("maxZoomMultiplier", &CameraSettings::maxZoomMultiplier)
        .Add("unfocused", &CameraSettings::unfocusedTemplate)
        .Add("focused", &CameraSettings::focusedTemplate)
        .Add("acquireFocus", &CameraSettings::acquireFocus)
        .Add("releaseFocus", &CameraSettings::releaseFocus)
        .Add("overscrollReturn", &CameraSettings::overscrollReturn);
}

void InteriorCameraController::Describe(Fields<InteriorCameraController>& fields) {
    fields.Inherit<BaseCameraController>()
        .Add("initialTarget", &InteriorCameraController::initialTarget)
        .Add("constraints", &InteriorCameraController::constraints)
        .Add("settings", &InteriorCameraController::settings);
}

void OrthographicCameraFollower::OnCreate() {
    ownCamera = GetComponent<Camera>();
}

void OrthographicCameraFollower::OnLateUpdate() {
    if (const Vector3 position = cameraToFollow->Node().Position(); position != Node().Position())
        Node().SetPosition(position);
    ownCamera->SetOrthographicSize(cameraToFollow->OrthographicSize());
}

void OrthographicCameraFollower::Describe(Fields<OrthographicCameraFollower>& fields) {
    fields.Add("cameraToFollow", &OrthographicCameraFollower::cameraToFollow);
}

const Registration interiorCameraController([](TypeRegistry& types) {
    types.Add<InteriorCameraController>().Add<OrthographicCameraFollower>();
});

} // namespace Pellory
