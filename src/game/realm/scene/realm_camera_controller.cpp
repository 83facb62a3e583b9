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

/// Returns how long a part of a movement takes, if the whole movement takes `wholeDuration`.
float DurationForDistance(float distance, float wholeDistance, float wholeDuration) {
    return wholeDistance != 0 ? wholeDuration * std::abs(distance / wholeDistance) : 0;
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

    // Looks straight down for a moment, to measure how much of the ground the camera then sees. An animated change
    // between perspective and orthographic projection happens at this size, so that both show the same ground.
    SetTilt(settings.orthoAngle);
    transitionOrthoSize = GetVisibleWorldHeight() / 2;
    cameraComponent->SetOrthographicSize(transitionOrthoSize);
    SetTilt(settings.angle);

    const RealmStore* store = RealmStore::TryInstance();
    const Ref<Site> city = store ? store->UserCitySite() : nullptr;
    SetPanPosition(city ? LookAtCoordinate({city->x, city->y}, normalizedScreenCenter)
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

RealmCoordinate RealmCameraController::ScreenToRealmCoordinate(Vector2 screenPoint, bool clampToZero) const {
    return RealmUtility::RealmPositionToRealmCoordinate(GetTargetPosition(screenPoint), clampToZero);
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
    const Vector3 cameraToGround = direction * (CameraHeight() / std::abs(direction.y));
    const Vector3 groundPoint = Node().Position() + cameraToGround;
    return {groundPoint.x, groundPoint.z};
}

float RealmCameraController::GetVisibleWorldHeight() const {
    const Plane ground = Plane::Through(Ground().Position(), Vector3::Up());
    const auto groundPointAt = [&](Vector2 viewportPoint) {
        const Ray ray = cameraComponent->ViewportPointToRay(viewportPoint);
        return ray.GetPoint(ground.Raycast(ray).value_or(0));
    };
    const Vector3 bottom = groundPointAt({0.5f, 0});
    const Vector3 top = groundPointAt({0.5f, 1});
    return Vector3::Distance(bottom, top);
}

bool RealmCameraController::IsFollowing() const {
    return isFocused && focusTarget && !focusTarget->isStaticPosition;
}

bool RealmCameraController::IsStoppingWithin(float stoppingDistance) const {
    constexpr float standstillSpeed = 1e-4f;
    const float speed = panDelta.Magnitude();
    if (speed <= standstillSpeed)
        return true;
    // In each frame, the speed is multiplied by the friction. So the remaining distance is at most speed / (1 -
    // friction).
    return settings.panFriction < 1 && speed <= (1 - settings.panFriction) * stoppingDistance;
}

RealmCoordinate RealmCameraController::StoppingCoordinate() const {
    // Only shows the direction of the glide. `CenterAfterGlide` also takes the speed into account.
    const Vector3 ahead = panDelta.Normalized() * (settings.panFriction / (1 - settings.panFriction));
    return RealmUtility::RealmPositionToRealmCoordinate(CameraTransform().Position() + ahead, /*clampToZero=*/false);
}

RealmCoordinate RealmCameraController::CenterAfterGlide() const {
    const Vector3 remainingGlide = panDelta * (settings.panFriction / (1 - settings.panFriction));
    return RealmUtility::RealmPositionToRealmCoordinate(GetTargetPosition(ScreenCenter()) + remainingGlide,
                                                        /*clampToZero=*/false);
}

void RealmCameraController::SetRenderRangeDirty(bool includePositionBounds) {
    forceNotifyPositionChange = true;
    cameraBoundsDirty |= includePositionBounds;
}

Vector3 RealmCameraController::Bounded(Vector3 position) const {
    return Vector3Extension::Bound(position, cameraMinBound, cameraMaxBound);
}

void RealmCameraController::SetPanPosition(Vector3 position) {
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
    // `LookAtPosition` returns where the camera must be to show a corner of the map at this point of the screen. In the
    // orthographic view, the top and bottom edges of the map can come to the middle of the screen.
    if (cameraComponent->IsOrthographic()) {
        const Vector3 topLeft = LookAtPosition({0, 0, height}, /*normalizedScreenPosition=*/{0, 0.5f});
        const Vector3 bottomRight = LookAtPosition({width, 0, 0}, /*normalizedScreenPosition=*/{1, 0.5f});
        cameraMinBound = {topLeft.x, -infinity, bottomRight.z};
        cameraMaxBound = {bottomRight.x, infinity, topLeft.z};
    } else {
        const Vector3 minimum = LookAtPosition(Vector3::Zero(), /*normalizedScreenPosition=*/{0, 0});
        const Vector3 maximum = LookAtPosition({width, 0, height}, /*normalizedScreenPosition=*/{1, 1});
        cameraMinBound = {minimum.x, -infinity, minimum.z};
        cameraMaxBound = {maximum.x, infinity, maximum.z};
    }
    // If the view is larger than the map, the camera stays in the middle.
    for (float Vector3::* axis : {&Vector3::x, &Vector3::z}) {
        float& minimum = cameraMinBound.*axis;
        float& maximum = cameraMaxBound.*axis;
        if (minimum > maximum)
            minimum = maximum = std::lerp(minimum, maximum, 0.5f);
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
        SetPanPosition(Bounded(LookAtPosition(focusTarget->FocusPosition(), focusTarget->screenPosition)));
}

void RealmCameraController::Glide() {
    const bool hasDragged = std::exchange(hasDraggedThisFrame, false);
    if (IsAtRest(panDelta))
        return;
    panDelta *= settings.panFriction;
    // The ground stays under a finger that rests on the screen. If the finger is lifted soon, the camera glides on.
    const bool isHeld = isDragging && !hasDragged;
    const Vector3 wanted = panPosition + (isHeld ? Vector3() : panDelta);
    const Vector3 possible = Bounded(wanted);
    SetPanPosition(possible);

    // At the edge of the map, the camera loses its speed towards the edge. Otherwise code that waits until the camera
    // is slow would wait longer than necessary.
    if (possible.x != wanted.x)
        panDelta.x = 0;
    if (possible.z != wanted.z)
        panDelta.z = 0;
    if (IsAtRest(panDelta)) {
        panDelta = {};
        // While the camera glides fast, some object managers don't show what comes into view. This makes them show it
        // now.
        forceNotifyPositionChange = true;
    }
}

void RealmCameraController::RefreshBounds() {
    if (!cameraBoundsDirty)
        return;
    cameraBoundsDirty = false;
    CalculateCameraBounds();
    SetPanPosition(Bounded(panPosition));
    OnCameraBoundsChanged.Invoke();
}

void RealmCameraController::AnnounceMoves() {
    const bool isForced = std::exchange(forceNotifyPositionChange, false);
    const RealmCoordinate center = CurrentCenter();
    if (isForced || center != lastCoordinate) {
        lastCoordinate = center;
        UpdateRenderRange();
        OnRealmRangeChanged.Invoke();
    }

    constexpr float leastMove = 1e-5f;
    const Vector3 position = CameraTransform().Position();
    if (isForced || (position - lastPosition).SqrMagnitude() >= leastMove * leastMove) {
        lastPosition = position;
        onPositionChanged.Invoke();
    }
}

void RealmCameraController::UpdateRenderRange() {
    renderRange = RealmRange::Extend(CurrentRange(), RENDER_RANGE_BUFFER_SIDE, RENDER_RANGE_BUFFER_SIDE,
                                     RENDER_RANGE_BUFFER_BOTTOM, RENDER_RANGE_BUFFER_TOP);
}

void RealmCameraController::UpdateFrustum() {
    const Plane ground = Plane::Through(Ground().Position(), Vector3::Up());
    const auto tileAt = [&](Vector2 viewportPoint) {
        const Ray ray = cameraComponent->ViewportPointToRay(viewportPoint);
        // The camera looks down so steeply that each ray meets the ground.
        const std::optional<float> distance = ground.Raycast(ray);
        return distance ? RealmUtility::RealmPositionToRealmCoordinate(ray.GetPoint(*distance), /*clampToZero=*/false)
                        : RealmCoordinate();
    };
    RealmCoordinate min = tileAt({0, 0});
    RealmCoordinate max = min;
    for (const Vector2 corner : {Vector2{1, 0}, Vector2{0, 1}, Vector2{1, 1}}) {
        const RealmCoordinate tile = tileAt(corner);
        min.Minimize(tile);
        max.Maximize(tile);
    }
    // In the tilted view, only some of the tiles from `min` to `max` are visible. `Cull` finds them.
    const bool haveVisibleTilesChanged = frustumRange.Cull(*cameraComponent, min, max, Ground());
    if (haveVisibleTilesChanged)
        OnRealmFrustumChanged.Invoke();
}

void RealmCameraController::Pan(Vector2 fromScreenPosition, Vector2 toScreenPosition) {
    const bool isStartOfDrag = fromScreenPosition == toScreenPosition;
    // The camera may ignore this touch during an animation, but still follow the drag that it begins.
    isDragging |= isStartOfDrag;
    if (IsAnimating() && !isFocused)
        return;
    // A new touch, which may become a drag, ends the glide of the camera. During a fast glide, some object managers
    // don't show what comes into view. So `AnnounceMoves` must notify them even if the camera hasn't moved.
    if (isStartOfDrag)
        forceNotifyPositionChange = true;
    ReleaseCameraTarget();
    ResetAnimatedTranslationState();
    // `Glide` multiplies the speed by the friction before it moves the camera. The division makes up for this, so that
    // the ground moves with the finger. `GetTargetPosition` returns the point of the ground under a screen point.
    const Vector3 fromGround = GetTargetPosition(fromScreenPosition), toGround = GetTargetPosition(toScreenPosition);
    panDelta = (fromGround - toGround) / settings.panFriction;
    hasDraggedThisFrame = true;
}

void RealmCameraController::Zoom(float scale) {
    if (isFocused || IsAnimating())
        return;
    // The gesture also stops the glide of a camera that can't zoom. As at the end of each glide, the object managers
    // must then show what has come into view.
    forceNotifyPositionChange |= !IsAtRest(panDelta);
    panDelta = {};
    if (displayMode != RealmDisplayMode::MINIMAP)
        return;
    MultiplyOrthographicScale(scale, /*checkBounds=*/true);
    PreferenceStore::Instance().SetMinimapZoomRatio(ConvertOrthoSizeToZoomRatio(GetOrthographicSize()));
}

void RealmCameraController::OnZoomComplete(float scale, bool successful) {
    if (successful)
        Zoom(scale);
    OnCameraZoomCompleted.Invoke();
}

void RealmCameraController::MoveCameraToTarget(RealmCoordinate tile, bool animated, Completion<> onWillTranslate,
                                               Completion<> onDidTranslate, Vector2 screenPosition) {
    // `TranslateToPosition` wouldn't move a camera that is focused on a `CameraFocusTarget`.
    if (isFocused)
        ReleaseCameraTarget();
    panDelta = {};
    TranslateToPosition(RealmUtility::GetTileCenterPosition(tile), screenPosition, animated, std::move(onWillTranslate),
                        std::move(onDidTranslate));
}

void RealmCameraController::SetCameraTarget(Ref<CameraFocusTarget> newFocusTarget, bool focus) {
    if (isFocused || !newFocusTarget)
        return;
    panDelta = {};
    const auto startFocus = [this, newFocusTarget, focus] {
        BaseCameraController::SetCameraTarget(newFocusTarget, focus);
        // This camera ignores `focus`, and counts as focused from the start of its move. But the base function has run
        // a callback of the target, which may already have released the camera.
        isFocused = focusTarget == newFocusTarget;
    };
    const auto finishFocus = [this, newFocusTarget] {
        // The player may have dragged the camera away before it arrived.
        if (focusTarget == newFocusTarget)
            newFocusTarget->onDidGainFocus.InvokeIfSet();
    };
    TranslateToPosition(newFocusTarget->FocusPosition(), newFocusTarget->screenPosition, newFocusTarget->animated,
                        {this, startFocus}, {this, finishFocus});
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
    // From here, the camera shows `position` at `screenPosition`, as far as its bounds allow it.
    const Vector3 endPosition = Bounded(LookAtPosition(position, screenPosition));
    // Another animated move may still be running. This ends it without running its callbacks.
    onWillAnimateTranslation = {};
    onDidAnimateTranslation = {};
    ResetAnimatedTranslationState();
    if (animated) {
        onWillAnimateTranslation = std::move(onWillTranslate);
        onDidAnimateTranslation = std::move(onDidTranslate);
        StartTranslation(endPosition);
    } else {
        onWillTranslate();
        SetPanPosition(endPosition);
        onDidTranslate();
    }
}

void RealmCameraController::StartTranslation(Vector3 endPosition) {
    animationStartPosition = CameraTransform().Position();
    animationEndPosition = endPosition;
    cameraMoveTweener =
        Tweens::Between(0.0f, 1.0f, translationTweenTime, {this, &RealmCameraController::ShowTranslation})
            .WithEase(Ease::InOutQuart)
            .OnStart({this, &RealmCameraController::OnTranslationAnimationStart})
            .OnComplete({this, &RealmCameraController::OnTranslationAnimationComplete});
    SetIsAnimating(true);
}

void RealmCameraController::ShowTranslation(float progress) {
    // A moving target has moved on since the last frame.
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
                                                    Callback<void(bool)> onProjectionSwitched) {
    displayMode = newMode;
    const bool isMinimap = newMode == RealmDisplayMode::MINIMAP;
    const float endSize = GetTargetOrthoSize(isMinimap);
    const float endTilt = isMinimap ? settings.orthoAngle : settings.angle;

    // The projection changes while the camera looks straight down. So the camera turns before it changes to the
    // minimap, and after it changes back. At `transitionOrthoSize`, both projections then show the same ground.
    if (!animated) {
        if (isMinimap)
            SetTilt(endTilt);
        // The game always opens the minimap with an animation. Without one, the minimap shows twice the height that the
        // camera sees from straight above, because an orthographic size is half of the visible height.
        const float newOrthographicSize = isMinimap ? GetVisibleWorldHeight() : GetOrthographicSize();
        SwitchProjection(isMinimap, newOrthographicSize);
        onProjectionSwitched(/*animated=*/false);
        if (!isMinimap)
            SetTilt(endTilt);
        return {};
    }

    const float zoomDuration = DurationForDistance(
        GetOrthographicSize() - endSize, GetOrthoSizeBounds().maximum - transitionOrthoSize, baseZoomDuration);
    const float tiltDuration =
        DurationForDistance(GetTilt() - endTilt, settings.angle - settings.orthoAngle, baseTiltDuration);
    const Tween zoom =
        RealmCameraTweens::DoOrthographicSize(*this, endSize, zoomDuration, targetPosition).WithEase(Ease::InOutQuint);
    const Tween tilt = RealmCameraTweens::DoTilt(*this, endTilt, tiltDuration).WithEase(Ease::InOutQuad);
    const auto switchProjection = [this, isMinimap, onProjectionSwitched] {
        SwitchProjection(isMinimap, transitionOrthoSize);
        onProjectionSwitched(/*animated=*/true);
    };
    return Tweens::NewSequence()
        .Append(isMinimap ? tilt : zoom)
        .AppendCallback({this, switchProjection})
        .Append(isMinimap ? zoom : tilt);
}

void RealmCameraController::SwitchProjection(bool isOrthographic, float orthographicSize) {
    cameraComponent->SetOrthographicSize(orthographicSize);
    cameraComponent->SetOrthographic(isOrthographic);
    SetRenderRangeDirty(/*includePositionBounds=*/true);
}

void RealmCameraController::ResetHeightAndTilt() {
    SetCameraHeight(settings.height);
    SetTilt(settings.angle);
}

void RealmCameraController::SetTilt(float angle) {
    const Vector3 position = CameraTransform().Position();
    const float distance = constraints.GroundPlane().Raycast({position, CameraTransform().Forward()}).value_or(0);
    const Vector3 groundPoint = position + CameraTransform().Forward() * distance;
    CameraTransform().SetEulerAngles({angle, 0, 0});
    // Moves the camera so that it still looks at this point of the ground, as far as its bounds allow it.
    panPosition = Bounded(groundPoint - CameraTransform().Forward() * distance);
    CameraTransform().SetPosition(panPosition);
    SetRenderRangeDirty(/*includePositionBounds=*/true);
}

RealmCameraController::OrthoSizeBounds RealmCameraController::GetOrthoSizeBounds() const {
    const Ref<World> world = CurrentWorld();
    const float segmentWidth = world ? TILE_SIZE * static_cast<float>(world->segmentSize) : 0;
    // If the size of the world's segments is unknown, the minimap has only one zoom level.
    if (segmentWidth <= 0)
        return {transitionOrthoSize, transitionOrthoSize};
    return {segmentWidth * settings.minOrthoSizeInSegments, segmentWidth * settings.maxOrthoSizeInSegments};
}

float RealmCameraController::GetOrthographicSize() const {
    return cameraComponent->OrthographicSize();
}

void RealmCameraController::SetOrthoGraphicSize(float orthographicSize, std::optional<Vector3> cameraPosition,
                                                bool checkBounds) {
    const OrthoSizeBounds bounds = GetOrthoSizeBounds();
    if (checkBounds)
        orthographicSize = std::clamp(orthographicSize, bounds.minimum, bounds.maximum);
    // `MultiplyOrthographicScale` zooms from this scale.
    orthoScale = bounds.Middle() / orthographicSize;
    cameraComponent->SetOrthographicSize(orthographicSize);
    if (cameraPosition)
        SetPanPosition(*cameraPosition);
    SetRenderRangeDirty(/*includePositionBounds=*/true);
}

void RealmCameraController::MultiplyOrthographicScale(float scaleMultiplier, bool checkBounds) {
    const float newScale = orthoScale * scaleMultiplier;
    SetOrthoGraphicSize(GetOrthoSizeBounds().Middle() / newScale, /*cameraPosition=*/{}, checkBounds);
}

float RealmCameraController::ConvertZoomRatioToOrthoSize(float zoomRatio) const {
    const auto [minimum, maximum] = GetOrthoSizeBounds();
    return std::lerp(maximum, minimum, std::clamp(zoomRatio, 0.0f, 1.0f));
}

float RealmCameraController::ConvertOrthoSizeToZoomRatio(float orthoSize) const {
    constexpr float noRatio = -1;
    const auto [minimum, maximum] = GetOrthoSizeBounds();
    if (orthoSize < minimum || orthoSize > maximum)
        return noRatio;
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
