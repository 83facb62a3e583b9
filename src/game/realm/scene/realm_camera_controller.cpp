#include "game/realm/scene/realm_camera_controller.h"

#include "engine/camera/camera.h"
#include "engine/data/type_registry.h"
#include "engine/render/screen.h"
#include "engine/tween/tweens.h"
#include "foundation/ui/geometry_extension.h"
#include "game/core/stores/preference_store.h"
#include "game/realm/model/realm_store.h"
#include "game/realm/model/realm_utility.h"
#include "game/realm/scene/realm_camera_tweens.h"
#include "runtime/fields.h"

namespace Pellory {
namespace {

constexpr float TILE_SIZE = RealmUtility::TILE_SIZE;
constexpr int RENDER_RANGE_BUFFER_SIDE = 2;
constexpr int RENDER_RANGE_BUFFER_BOTTOM = 2;
constexpr int RENDER_RANGE_BUFFER_TOP = 2;

constexpr float infinity = std::numeric_limits<float>::infinity();

Ref<World> CurrentWorld() {
    const RealmStore* store = RealmStore::TryInstance();
    return store ? store->CurrentWorld() : nullptr;
}

Vector2 ToScreen(Vector2 normalizedScreenPoint) {
    return Screen::Size().ToFloat().Scaled(normalizedScreenPoint);
}

/// Multiplies `duration` by the ratio of `distance` to `wholeDistance`.
float ShareOf(float duration, float distance, float wholeDistance) {
    return wholeDistance != 0 ? duration * std::abs(distance / wholeDistance) : 0;
}

/// Whether the camera is so slow that its glide is over. `panDelta` is the speed in world units per frame.
bool IsAtRest(Vector3 panDelta) {
    return panDelta.SqrMagnitude() <= 0.0001f;
}

} // namespace

void RealmCameraController::OnCreate() {
    CameraTransform().SetEulerAngles({settings.angle, 0, 0});
    SetCameraHeight(settings.height);
    CalculateCameraBounds();

    SetTilt(settings.orthoAngle);
    transitionOrthoSize = GetVisibleWorldHeight() / 2;
    cameraComponent->SetOrthographicSize(transitionOrthoSize);
    SetTilt(settings.angle);

    const RealmStore* store = RealmStore::TryInstance();
    const Ref<Site> city = store ? store->UserCitySite() : nullptr;
    Place(city ? LookAtCoordinate({city->x, city->y}, normalizedScreenCenter)
               : LookAtPosition(Ground().Position(), normalizedScreenCenter));
    // Calculates the render range now, because the object managers read it before the first frame.
    UpdateRenderRange();
}

void RealmCameraController::DropReferences() {
    onWillAnimateTranslation = {};
    onDidAnimateTranslation = {};
}

Vector3 RealmCameraController::GetTargetPosition(Vector2 screenPoint) const {
    return constraints.GetTargetPosition(cameraComponent->ScreenPointToRay(screenPoint));
}

RealmCoordinate RealmCameraController::ScreenToRealmCoordinate(Vector2 screenPoint, bool bound) const {
    return RealmUtility::RealmPositionToRealmCoordinate(GetTargetPosition(screenPoint), bound);
}

RealmRange RealmCameraController::CurrentRange() const {
    const auto [width, height] = Screen::Size().ToFloat();
    RealmCoordinate min = ScreenToRealmCoordinate({0, 0});
    RealmCoordinate max = min;
    for (const Vector2 corner : {Vector2{width, 0}, Vector2{0, height}, Vector2{width, height}}) {
        min.Minimize(ScreenToRealmCoordinate(corner));
        max.Maximize(ScreenToRealmCoordinate(corner));
    }
    return {min.x, max.x, min.y, max.y};
}

Vector2 RealmCameraController::NormalizedScreenToRealmPosition(Vector2 normalizedScreenPoint) const {
    const Vector3 direction = cameraComponent->ScreenPointToRay(ToScreen(normalizedScreenPoint)).direction;
    const Vector3 offset = direction * (CameraHeight() / std::abs(direction.y));
    const Vector3 position = Node().Position();
    return {position.x + offset.x, position.z + offset.z};
}

float RealmCameraController::GetVisibleWorldHeight() const {
    const Plane plane = Plane::Through(Ground().Position(), Vector3::Up());
    const auto onGround = [&](Vector2 viewportPoint) {
        const Ray ray = cameraComponent->ViewportPointToRay(viewportPoint);
        return ray.GetPoint(plane.Raycast(ray).value_or(0));
    };
    return Vector3::Distance(onGround({0.5f, 0}), onGround({0.5f, 1}));
}

bool RealmCameraController::IsFollowing() const {
    return isFocused && focusTarget && !focusTarget->isStaticPosition;
}

bool RealmCameraController::IsStoppingWithin(float stoppingDistance) const {
    const float speed = panDelta.Magnitude();
    // In each frame, the speed is multiplied by the friction. So the remaining distance is at most speed / (1 -
    // friction).
    return speed <= 1e-4f || (settings.panFriction < 1 && speed <= (1 - settings.panFriction) * stoppingDistance);
}

RealmCoordinate RealmCameraController::StoppingCoordinate() const {
    const Vector3 ahead = panDelta.Normalized() * (settings.panFriction / (1 - settings.panFriction));
    return RealmUtility::RealmPositionToRealmCoordinate(CameraTransform().Position() + ahead, false);
}

RealmCoordinate RealmCameraController::CenterAfterGlide() const {
    const Vector3 remainingGlide = panDelta * (settings.panFriction / (1 - settings.panFriction));
    return RealmUtility::RealmPositionToRealmCoordinate(GetTargetPosition(ScreenCenter()) + remainingGlide, false);
}

void RealmCameraController::SetRenderRangeDirty(bool includeBounds) {
    forceNotifyPositionChange = true;
    cameraBoundsDirty |= includeBounds;
}

Vector3 RealmCameraController::Bounded(Vector3 position) const {
    return Vector3Extension::Bound(position, cameraMinBound, cameraMaxBound);
}

void RealmCameraController::Place(Vector3 position) {
    panPosition = position;
    SetCameraLocation(position);
}

void RealmCameraController::SetCameraLocation(Vector3 position) {
    position.y = CameraHeight();
    if (CameraTransform().Position() != position)
        CameraTransform().SetPosition(position);
}

void RealmCameraController::SetCameraHeight(float height) {
    const Vector3 position = CameraTransform().Position();
    CameraTransform().SetPosition({position.x, height, position.z});
}

Vector3 RealmCameraController::LookAtPosition(Vector3 position, Vector2 normalizedScreenPosition) const {
    const Ray ray = cameraComponent->ScreenPointToRay(ToScreen(normalizedScreenPosition));
    return constraints.ProjectedPosition(position, CameraTransform().Position(), ray, CameraHeight());
}

Vector3 RealmCameraController::LookAtCoordinate(RealmCoordinate coordinate, Vector2 normalizedScreenPosition) const {
    return LookAtPosition(RealmUtility::GetTileCenterPosition(coordinate), normalizedScreenPosition);
}

void RealmCameraController::CalculateCameraBounds() {
    cameraMinBound = {-infinity, -infinity, -infinity};
    cameraMaxBound = {infinity, infinity, infinity};
    const Ref<World> world = CurrentWorld();
    if (!world)
        return;
    const float width = static_cast<float>(world->width) * TILE_SIZE;
    const float height = static_cast<float>(world->height) * TILE_SIZE;
    if (cameraComponent->IsOrthographic()) {
        // The view can't extend beyond the left and right edges of the map. The top and bottom edges can come to the
        // middle of the screen.
        const Vector3 topLeft = LookAtPosition({0, 0, height}, {0, 0.5f});
        const Vector3 bottomRight = LookAtPosition({width, 0, 0}, {1, 0.5f});
        cameraMinBound = {topLeft.x, -infinity, bottomRight.z};
        cameraMaxBound = {bottomRight.x, infinity, topLeft.z};
    } else {
        // At the minimum bound, the map's bottom left corner is in the bottom left corner of the screen. At the maximum
        // bound, its top right corner is in the top right corner of the screen.
        cameraMinBound = {LookAtPosition({}, {0, 0}).x, -infinity, LookAtPosition({}, {1, 0}).z};
        const Vector3 farCorner{width, 0, height};
        cameraMaxBound = {LookAtPosition(farCorner, {1, 1}).x, infinity, LookAtPosition(farCorner, {0, 1}).z};
    }
    // If the view is larger than the map, the camera stays in the middle.
    for (float Vector3::* axis : {&Vector3::x, &Vector3::z}) {
        if (cameraMinBound.*axis > cameraMaxBound.*axis)
            cameraMinBound.*axis = cameraMaxBound.*axis = std::lerp(cameraMinBound.*axis, cameraMaxBound.*axis, 0.5f);
    }
}

void RealmCameraController::OnLateUpdate() {
    FollowTarget();
    Glide();
    RefreshBounds();
    AnnounceMoves();
    UpdateFrustum();
}

void RealmCameraController::FollowTarget() {
    if (IsFollowing() && !IsAnimating())
        Place(Bounded(LookAtPosition(focusTarget->FocusPosition(), focusTarget->screenPosition)));
}

void RealmCameraController::Glide() {
    if (IsAtRest(panDelta))
        return;
    panDelta *= settings.panFriction;
    const Vector3 wanted = panPosition + panDelta;
    const Vector3 possible = Bounded(wanted);
    Place(possible);

    // At the edge of the map, the camera loses its speed towards the edge. Otherwise code that waits for the end of the
    // glide would wait longer than necessary.
    if (possible.x != wanted.x)
        panDelta.x = 0;
    if (possible.z != wanted.z)
        panDelta.z = 0;
    if (IsAtRest(panDelta)) {
        panDelta = {};
        forceNotifyPositionChange = true;
    }
}

void RealmCameraController::RefreshBounds() {
    if (!std::exchange(cameraBoundsDirty, false))
        return;
    CalculateCameraBounds();
    Place(Bounded(panPosition));
    OnCameraBoundsChanged.Invoke();
}

void RealmCameraController::AnnounceMoves() {
    const bool isForced = std::exchange(forceNotifyPositionChange, false);
    if (const RealmCoordinate center = CurrentCenter(); isForced || center != lastCoordinate) {
        lastCoordinate = center;
        UpdateRenderRange();
        OnRealmRangeChanged.Invoke();
    }

    constexpr float leastSquaredMove = 9.9999994e-11f;
    const Vector3 position = CameraTransform().Position();
    if (isForced || (position - lastPosition).SqrMagnitude() >= leastSquaredMove) {
        lastPosition = position;
        onPositionChanged.Invoke();
    }
}

void RealmCameraController::UpdateRenderRange() {
    renderRange = RealmRange::Extend(CurrentRange(), RENDER_RANGE_BUFFER_SIDE, RENDER_RANGE_BUFFER_SIDE,
                                     RENDER_RANGE_BUFFER_BOTTOM, RENDER_RANGE_BUFFER_TOP);
}

void RealmCameraController::UpdateFrustum() {
    const Plane plane = Plane::Through(Ground().Position(), Vector3::Up());
    const auto tileAt = [&](Vector2 viewportPoint) {
        const Ray ray = cameraComponent->ViewportPointToRay(viewportPoint);
        const std::optional<float> distance = plane.Raycast(ray);
        return distance ? RealmUtility::RealmPositionToRealmCoordinate(ray.GetPoint(*distance), false)
                        : RealmCoordinate();
    };
    RealmCoordinate min = tileAt({0, 0});
    RealmCoordinate max = min;
    for (const Vector2 corner : {Vector2{1, 0}, Vector2{0, 1}, Vector2{1, 1}}) {
        const RealmCoordinate tile = tileAt(corner);
        min.Minimize(tile);
        max.Maximize(tile);
    }
    if (frustumRange.Cull(*cameraComponent, min, max, Ground()))
        OnRealmFrustumChanged.Invoke();
}

void RealmCameraController::Pan(Vector2 fromScreenPosition, Vector2 toScreenPosition) {
    if (IsAnimating() && !isFocused)
        return;
    // At the start of a drag, when the two positions are equal, the camera raises its events even if it hasn't moved.
    if (fromScreenPosition == toScreenPosition)
        forceNotifyPositionChange = true;
    ReleaseCameraTarget();
    ResetAnimatedTranslationState();
    // `Glide` multiplies the speed by the friction before it moves the camera. The division makes up for this, so that
    // the ground stays under the finger.
    panDelta = (GetTargetPosition(fromScreenPosition) - GetTargetPosition(toScreenPosition)) / settings.panFriction;
}

void RealmCameraController::Zoom(float scale) {
    if (isFocused || IsAnimating())
        return;
    panDelta = {};
    if (displayMode != RealmDisplayMode::MINIMAP)
        return;
    MultiplyOrthographicScale(scale, true);
    PreferenceStore::Instance().SetMinimapZoomRatio(ConvertOrthoSizeToZoomRatio(GetOrthographicSize()));
}

void RealmCameraController::OnZoomComplete(float scale, bool successful) {
    if (successful)
        Zoom(scale);
    OnCameraZoomCompleted.Invoke();
}

void RealmCameraController::MoveCameraToTarget(RealmCoordinate tile, bool animated, Completion<> onWillTranslate,
                                               Completion<> onDidTranslate, Vector2 screenPosition) {
    if (isFocused)
        ReleaseCameraTarget();
    panDelta = {};
    TranslateToPosition(RealmUtility::GetTileCenterPosition(tile), screenPosition, animated, std::move(onWillTranslate),
                        std::move(onDidTranslate));
}

void RealmCameraController::SetCameraTarget(Ref<CameraFocusTarget> newFocusTarget, bool /*focus*/) {
    if (isFocused || !newFocusTarget)
        return;
    panDelta = {};
    const auto take = [this, newFocusTarget] {
        BaseCameraController::SetCameraTarget(newFocusTarget, true);
        // The target's callbacks may have released this target or focused the camera on another one, so this checks
        // whether the target is still the same.
        isFocused = focusTarget == newFocusTarget;
    };
    const auto arrive = [this, newFocusTarget] {
        // The player may have dragged the camera away before it arrived.
        if (focusTarget == newFocusTarget)
            newFocusTarget->onDidGainFocus.InvokeIfSet();
    };
    TranslateToPosition(newFocusTarget->FocusPosition(), newFocusTarget->screenPosition, newFocusTarget->animated,
                        {this, take}, {this, arrive});
}

void RealmCameraController::ReleaseCameraTarget() {
    isFocused = false;
    if (const Ref<CameraFocusTarget> released = std::exchange(focusTarget, nullptr)) {
        released->onWillLoseFocus.InvokeIfSet();
        released->onDidLoseFocus.InvokeIfSet();
    }
}

void RealmCameraController::TranslateToPosition(Vector3 position, Vector2 screenPosition, bool animated,
                                                Completion<> onWillTranslate, Completion<> onDidTranslate) {
    if (isFocused)
        return;
    const Vector3 target = Bounded(LookAtPosition(position, screenPosition));
    onWillAnimateTranslation = {};
    onDidAnimateTranslation = {};
    ResetAnimatedTranslationState();
    if (animated) {
        onWillAnimateTranslation = std::move(onWillTranslate);
        onDidAnimateTranslation = std::move(onDidTranslate);
        StartTranslation(target);
    } else {
        onWillTranslate();
        Place(target);
        onDidTranslate();
    }
}

void RealmCameraController::StartTranslation(Vector3 target) {
    animationStartPosition = CameraTransform().Position();
    animationEndPosition = target;
    cameraMoveTweener =
        Tweens::Between(0.0f, 1.0f, translationTweenTime, {this, &RealmCameraController::ShowTranslation})
            .WithEase(Ease::InOutQuart)
            .OnStart({this, &RealmCameraController::OnTranslationAnimationStart})
            .OnComplete({this, &RealmCameraController::OnTranslationAnimationComplete});
    SetIsAnimating(true);
}

void RealmCameraController::ShowTranslation(float progress) {
    if (IsFollowing())
        animationEndPosition = Bounded(LookAtPosition(focusTarget->FocusPosition(), focusTarget->screenPosition));
    SetCameraLocation(Vector3::Lerp(animationStartPosition, animationEndPosition, progress));
}

void RealmCameraController::OnTranslationAnimationStart() {
    SetIsAnimating(true);
    onWillAnimateTranslation.RunOnce();
}

void RealmCameraController::OnTranslationAnimationComplete() {
    cameraMoveTweener = {};
    SetIsAnimating(false);
    panPosition = CameraTransform().Position();
    forceNotifyPositionChange = true;
    onDidAnimateTranslation.RunOnce();
}

void RealmCameraController::ResetAnimatedTranslationState() {
    std::exchange(cameraMoveTweener, {}).Complete();
}

Tween RealmCameraController::ChangeRealmDisplayMode(RealmDisplayMode newMode, bool animated,
                                                    std::optional<Vector3> targetPosition,
                                                    Callback<void(bool)> onCameraModeChange) {
    displayMode = newMode;
    const bool isMinimap = newMode == RealmDisplayMode::MINIMAP;
    const float endSize = GetTargetOrthoSize(isMinimap);
    const float endTilt = isMinimap ? settings.orthoAngle : settings.angle;

    if (!animated) {
        if (isMinimap)
            SetTilt(endTilt);
        SwitchProjection(isMinimap, isMinimap ? GetVisibleWorldHeight() : GetOrthographicSize());
        onCameraModeChange(false);
        if (!isMinimap)
            SetTilt(endTilt);
        return {};
    }

    const float zoomDuration =
        ShareOf(baseZoomDuration, GetOrthographicSize() - endSize, GetOrthoSizeBounds().maximum - transitionOrthoSize);
    const float tiltDuration = ShareOf(baseTiltDuration, GetTilt() - endTilt, settings.angle - settings.orthoAngle);
    const Tween zoom =
        RealmCameraTweens::DoOrthographicSize(*this, endSize, zoomDuration, targetPosition).WithEase(Ease::InOutQuint);
    const Tween tilt = RealmCameraTweens::DoTilt(*this, endTilt, tiltDuration).WithEase(Ease::InOutQuad);
    // At `transitionOrthoSize`, both projections show the same picture from straight above.
    const auto switchProjection = [this, isMinimap, onCameraModeChange] {
        SwitchProjection(isMinimap, transitionOrthoSize);
        onCameraModeChange(true);
    };
    return Tweens::NewSequence()
        .Append(isMinimap ? tilt : zoom)
        .AppendCallback({this, switchProjection})
        .Append(isMinimap ? zoom : tilt);
}

void RealmCameraController::SwitchProjection(bool isOrthographic, float orthographicSize) {
    cameraComponent->SetOrthographicSize(orthographicSize);
    cameraComponent->SetOrthographic(isOrthographic);
    SetRenderRangeDirty(true);
}

void RealmCameraController::ResetHeightAndTilt() {
    SetCameraHeight(settings.height);
    SetTilt(settings.angle);
}

void RealmCameraController::SetTilt(float angle) {
    const Vector3 position = CameraTransform().Position();
    const float distance = constraints.GroundPlane().Raycast({position, CameraTransform().Forward()}).value_or(0);
    const Vector3 facing = position + CameraTransform().Forward() * distance;
    CameraTransform().SetEulerAngles({angle, 0, 0});
    panPosition = Bounded(facing - CameraTransform().Forward() * distance);
    CameraTransform().SetPosition(panPosition);
    SetRenderRangeDirty(true);
}

RealmCameraController::OrthoSizeBounds RealmCameraController::GetOrthoSizeBounds() const {
    const Ref<World> world = CurrentWorld();
    const float segment = world ? TILE_SIZE * static_cast<float>(world->segmentSize) : 0;
    // If the size of the world's segments is unknown, the minimap has only one zoom level.
    if (segment <= 0)
        return {transitionOrthoSize, transitionOrthoSize};
    return {segment * settings.minOrthoSizeInSegments, segment * settings.maxOrthoSizeInSegments};
}

float RealmCameraController::GetOrthographicSize() const {
    return cameraComponent->OrthographicSize();
}

void RealmCameraController::SetOrthoGraphicSize(float orthographicSize, std::optional<Vector3> targetPosition,
                                                bool checkBounds) {
    const OrthoSizeBounds bounds = GetOrthoSizeBounds();
    if (checkBounds)
        orthographicSize = std::clamp(orthographicSize, bounds.minimum, bounds.maximum);
    orthoScale = bounds.Middle() / orthographicSize;
    cameraComponent->SetOrthographicSize(orthographicSize);
    if (targetPosition)
        Place(*targetPosition);
    SetRenderRangeDirty(true);
}

void RealmCameraController::MultiplyOrthographicScale(float scaleMultiplier, bool checkBounds) {
    SetOrthoGraphicSize(GetOrthoSizeBounds().Middle() / (orthoScale * scaleMultiplier), {}, checkBounds);
}

float RealmCameraController::ConvertZoomRatioToOrthoSize(float zoomRatio) const {
    const auto [minimum, maximum] = GetOrthoSizeBounds();
    return std::lerp(maximum, minimum, std::clamp(zoomRatio, 0.0f, 1.0f));
}

float RealmCameraController::ConvertOrthoSizeToZoomRatio(float orthoSize) const {
    const auto [minimum, maximum] = GetOrthoSizeBounds();
    if (orthoSize < minimum || orthoSize > maximum)
        return -1;
    return minimum == maximum ? 0 : (orthoSize - maximum) / (minimum - maximum);
}

float RealmCameraController::GetTargetOrthoSize(bool isTransitioningToMinimap) const {
    return isTransitioningToMinimap ? ConvertZoomRatioToOrthoSize(PreferenceStore::Instance().MinimapZoomRatio())
                                    : transitionOrthoSize;
}

void RealmCameraController::CameraSettings::Describe(Fields<CameraSettings>& fields) {
    fields.Add("height", &CameraSettings::height)
        .Add("angle", &CameraSettings::angle)
        .Add("orthoAngle", &CameraSettings::orthoAngle)
        .Add("panFriction", &CameraSettings::panFriction)
        .Add("maxOrthoSizeInSegments", &CameraSettings::maxOrthoSizeInSegments)
        .Add("minOrthoSizeInSegments", &CameraSettings::minOrthoSizeInSegments);
}

void RealmCameraController::Describe(Fields<RealmCameraController>& fields) {
    fields.Inherit<BaseCameraController>()
        .Add("constraints", &RealmCameraController::constraints)
        .Add("settings", &RealmCameraController::settings);
}

const Registration realmCameraController([](TypeRegistry& types) { types.Add<RealmCameraController>(); });

} // namespace Pellory
