#include "game/realm/scene/pointers/location_pointer.h"

#include "engine/camera/camera.h"
#include "engine/canvas/canvas_group.h"
#include "engine/canvas/image.h"
#include "engine/canvas/rect_transform.h"
#include "engine/data/type_registry.h"
#include "engine/text/text.h"
#include "engine/tween/tweens.h"
#include "foundation/utility/math_utility.h"
#include "game/realm/scene/pointers/location_pointer_animation_controller.h"
#include "game/realm/scene/pointers/location_pointer_manager.h"
#include "runtime/fields.h"
#include "ui/camera/base_camera_controller.h"

namespace Pellory {
namespace {

Ref<ImageLoader> LoaderFor(const Handle<CanvasGroup>& icon) {
    return New<ImageLoader>(icon ? icon->GetComponentInChildren<Image>(Inactive::Include) : nullptr, icon);
}

} // namespace

void LocationPointer::UpdatePointer(ILocationPointerManager& manager, const LocationPointerLook& look) {
    if (look.pointerSpriteReference.address.empty())
        pointerImageLoader->UpdateImage(look.pointerIconAddress);
    else
        pointerImageLoader->UpdateImage(look.pointerSpriteReference);
    overlayImageLoader->UpdateImage(look.overlayIconAddress);
    if (distanceContainer)
        distanceContainer->SetActive(look.displayDistanceUI);
    locationPointerManager = &manager;
    staysAboveTarget = look.staysAboveTarget;
    autoHideDelay = look.autoHideDelay;
    offsetY = staysAboveTarget ? STATIC_MODE_OFFSET_Y : DYNAMIC_MODE_OFFSET_Y;
    if (staysAboveTarget)
        TurnArrow({0, -1});
    OnCameraViewUpdate();
}

void LocationPointer::OnCameraViewUpdate() {
    if (!cameraController || !locationPointerManager)
        return;
    const Vector3 targetInWorld = GetTargetWorldPosition();
    const Vector2 target = GetTargetGUIPosition(targetInWorld);
    const Vector2 aboveTarget = target + Vector2::Up() * offsetY;
    RectTransform& rect = poolObject->GetRectTransform();
    if (staysAboveTarget)
        return rect.SetAnchoredPosition(aboveTarget);

    // Follows the line from the middle of the screen to the target, raised by `offsetY`. If the line leaves the area in
    // which the pointer can be, the pointer stops on the line, `PAD_UI` before the border of this area.
    const Vector2 aboveCenter = rect.ParentRect()->Size() / 2 + Vector2::Up() * offsetY;
    const Vector2 direction = (aboveTarget - aboveCenter).Normalized();
    // Continues the line by `PAD_UI`, so that a target close to the border also counts as outside.
    const Vector2 lineEnd = aboveTarget + direction * PAD_UI;
    const std::optional<float> fractionToBorder = GetClosestUIPolyIntersection(aboveCenter, lineEnd);
    if (fractionToBorder) {
        UpdateOffScreen();
        const Vector2 borderPoint = aboveCenter + (lineEnd - aboveCenter) * *fractionToBorder;
        rect.SetAnchoredPosition(borderPoint - direction * PAD_UI);
    } else {
        UpdateOnScreen();
        rect.SetAnchoredPosition(aboveTarget);
    }
    TurnArrow(target - rect.AnchoredPosition());
    UpdateDistance(targetInWorld);
}

void LocationPointer::Despawn() {
    poolObject->Node().SetActive(false);
    poolObject->Despawn();
}

void LocationPointer::OnInstantiated() {
    poolObject = GetComponent<PoolableUIObject>();
    pointerImageLoader = LoaderFor(icon);
    overlayImageLoader = LoaderFor(overlayIcon);
    TryInitializeCameraData();
}

void LocationPointer::OnSpawned() {
    TryInitializeCameraData();
    SetCameraObserved(true);
    // A pointer from the pool must begin in the same state as a new one.
    isTargetOnScreen = false;
    animControl->AppearWithoutAnimation();
    SetTappable(true);
}

void LocationPointer::OnDespawned() {
    SetCameraObserved(false);
    pendingDisappear.Kill();
    animControl->KillAnimation();
}

void LocationPointer::OnBeforeDestroy() {
    pointerImageLoader->UnloadCurrentImage();
    overlayImageLoader->UnloadCurrentImage();
}

void LocationPointer::TryInitializeCameraData() {
    if (cameraController)
        return;
    cameraController = FindCamera();
    cameraEvents = dynamic_cast<ICameraEventController*>(cameraController.Get());
}

void LocationPointer::SetCameraObserved(bool isObserved) {
    if (!cameraEvents)
        return;
    for (Event<>* event : {&cameraEvents->OnPositionChanged(), &cameraEvents->OnFieldOfViewChanged()}) {
        const Callback<> update{this, &LocationPointer::OnCameraViewUpdate};
        isObserved ? event->Add(update) : event->Remove(update);
    }
}

Vector2 LocationPointer::WorldToGuiSpace(Vector3 worldPosition) const {
    const Vector3 viewportPoint = cameraController->cameraComponent->WorldToViewportPoint(worldPosition);
    const Vector2 guiPoint = viewportPoint.XY().Scaled(poolObject->GetRectTransform().ParentRect()->Size());
    // A perspective camera projects a point behind it to the opposite side.
    const bool isBehindCamera = viewportPoint.z < 0;
    return isBehindCamera ? guiPoint * -1 : guiPoint;
}

Vector2 LocationPointer::GetTargetGUIPosition(Vector3 worldPosition) const {
    const Vector2 guiSize = poolObject->GetRectTransform().ParentRect()->Size();
    const Vector2 inPerspective = WorldToGuiSpace(worldPosition);
    const Vector2 offScreenDistance{std::max({0.0f, -inPerspective.x, inPerspective.x - guiSize.x}),
                                    std::max({0.0f, -inPerspective.y, inPerspective.y - guiSize.y})};
    // Perspective distorts the positions of targets that are far off the screen. `PerspectiveCurve` says how much the
    // position without perspective is used instead, depending on the distance from the screen.
    const float shareWithoutPerspective =
        locationPointerManager->PerspectiveCurve().Evaluate(offScreenDistance.Magnitude() / guiSize.x);
    if (shareWithoutPerspective == 0)
        return inPerspective;
    return PositionWithoutPerspective(worldPosition) * shareWithoutPerspective +
           inPerspective * (1 - shareWithoutPerspective);
}

Vector2 LocationPointer::PositionWithoutPerspective(Vector3 worldPosition) const {
    const Camera& camera = *cameraController->cameraComponent;
    const Vector2 guiSize = poolObject->GetRectTransform().ParentRect()->Size();
    const auto inCameraSpace = [&](Vector3 point) {
        return cameraController->CameraTransform().InverseTransformPoint(point).XY();
    };
    // Ignores how far the target is in front of the camera. So with a perspective camera, the result is too far from
    // the middle of the screen, but in the right direction. Pointers to targets off the screen only need the direction.
    const float nearPlane = camera.NearClipPlane();
    const Vector2 bottomLeft = inCameraSpace(camera.ViewportToWorldPoint({0, 0, nearPlane}));
    const Vector2 topRight = inCameraSpace(camera.ViewportToWorldPoint({1, 1, nearPlane}));
    const Vector2 fromBottomLeft = inCameraSpace(worldPosition) - bottomLeft;
    const Vector2 screenExtent = topRight - bottomLeft;
    return {fromBottomLeft.x / screenExtent.x * guiSize.x, fromBottomLeft.y / screenExtent.y * guiSize.y};
}

std::optional<float> LocationPointer::GetClosestUIPolyIntersection(Vector2 from, Vector2 to) const {
    std::optional<float> closest;
    for (const UIPath& path : locationPointerManager->UIPoly()) {
        const std::vector<Vector2>& points = path.GetPathPoints();
        for (size_t i = 1; i < points.size(); ++i) {
            // `x` is the position on the line between `from` and `to`, and `y` the position on this part of the border.
            const Vector2 crossing =
                MathUtility::GetParametricLineIntersectionValues(from, to, points[i - 1], points[i]);
            // If the lines are parallel, the values are infinite or NaN, and these comparisons fail.
            const bool isOnBothLines = crossing.x >= 0 && crossing.x <= 1 && crossing.y >= 0 && crossing.y <= 1;
            if (isOnBothLines && (!closest || crossing.x < *closest))
                closest = crossing.x;
        }
    }
    return closest;
}

void LocationPointer::TurnArrow(Vector2 direction) {
    const float angle = direction.Magnitude() > 1e-5f ? std::atan2(direction.x, -direction.y) : 0;
    arrowTransform->SetLocalEulerAngles({0, 0, angle * 180 / std::numbers::pi_v<float>});
}

void LocationPointer::UpdateOffScreen() {
    const bool wasTargetOnScreen = std::exchange(isTargetOnScreen, false);
    if (wasTargetOnScreen) {
        pendingDisappear.Kill();
        animControl->TriggerAppearAnimation();
    }
    SetTappable(true);
}

void LocationPointer::UpdateOnScreen() {
    // While the target is in view, it needs no pointer.
    const bool wasTargetOnScreen = std::exchange(isTargetOnScreen, true);
    if (!wasTargetOnScreen) {
        const Callback<> disappear{this, [this] { animControl->TriggerDisappearAnimation(); }};
        if (autoHideDelay > 0)
            pendingDisappear = Tweens::After(autoHideDelay, disappear);
        else
            disappear();
    }
    SetTappable(false);
}

void LocationPointer::SetTappable(bool isTappable) {
    CanvasGroup& group = poolObject->GetCanvasGroup();
    group.SetInteractable(isTappable);
    group.SetBlocksRaycasts(isTappable);
}

void LocationPointer::Describe(Fields<LocationPointer>& fields) {
    using Self = LocationPointer;
    fields.Add("animation", &Self::animControl)
        .Add("arrow", &Self::arrowTransform)
        .Add("icon", &Self::icon)
        .Add("overlayIcon", &Self::overlayIcon)
        .Add("distance", &Self::distanceContainer)
        .Add("distanceLabel", &Self::distanceLabel);
}

const Registration locationPointer([](TypeRegistry& types) { types.Method("OnClick", &LocationPointer::OnClick); });

} // namespace Pellory
