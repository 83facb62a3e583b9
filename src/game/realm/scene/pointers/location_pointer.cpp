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
    isStatic = look.isStatic;
    autoHideDelay = look.autoHideDelay;
    offsetY = isStatic ? STATIC_MODE_OFFSET_Y : DYNAMIC_MODE_OFFSET_Y;
    if (isStatic)
        TurnArrow({0, -1});
    OnCameraViewUpdate();
}

void LocationPointer::OnCameraViewUpdate() {
    if (!cameraController || !locationPointerManager)
        return;
    const Vector3 target = GetTargetWorldPosition();
    const Vector2 shownAt = GetTargetGUIPosition(target);
    const Vector2 above = shownAt + Vector2::Up() * offsetY;
    RectTransform& rect = poolObject->GetRectTransform();
    if (isStatic)
        return rect.SetAnchoredPosition(above);

    const Vector2 center = rect.ParentRect()->Size() / 2 + Vector2::Up() * offsetY;
    const Vector2 direction = (above - center).Normalized();
    const Vector2 end = above + direction * PAD_UI;
    const std::optional<float> crossing = GetClosestUIPolyIntersection(center, end);
    if (crossing) {
        UpdateOffScreen();
        rect.SetAnchoredPosition(center + (end - center) * *crossing - direction * PAD_UI);
    } else {
        UpdateOnScreen();
        rect.SetAnchoredPosition(above);
    }
    TurnArrow(shownAt - rect.AnchoredPosition());
    UpdateDistance(target);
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
    isOnScreen = false;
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
    const Vector3 onScreen = cameraController->cameraComponent->WorldToViewportPoint(worldPosition);
    const Vector2 point = onScreen.XY().Scaled(poolObject->GetRectTransform().ParentRect()->Size());
    return onScreen.z < 0 ? point * -1 : point;
}

Vector2 LocationPointer::GetTargetGUIPosition(Vector3 worldPosition) const {
    const Camera& camera = *cameraController->cameraComponent;
    const Vector2 size = poolObject->GetRectTransform().ParentRect()->Size();
    const Vector2 projected = WorldToGuiSpace(worldPosition);
    const Vector2 outside{std::max({0.0f, -projected.x, projected.x - size.x}),
                          std::max({0.0f, -projected.y, projected.y - size.y})};
    const float flatness = locationPointerManager->PerspectiveCurve().Evaluate(outside.Magnitude() / size.x);
    if (flatness == 0)
        return projected;

    const auto inCameraSpace = [&](Vector3 point) {
        return cameraController->CameraTransform().InverseTransformPoint(point).XY();
    };
    const float nearPlane = camera.NearClipPlane();
    const Vector2 bottomLeft = inCameraSpace(camera.ViewportToWorldPoint({0, 0, nearPlane}));
    const Vector2 topRight = inCameraSpace(camera.ViewportToWorldPoint({1, 1, nearPlane}));
    const Vector2 beside = inCameraSpace(worldPosition) - bottomLeft;
    const Vector2 extent = topRight - bottomLeft;
    const Vector2 flat{beside.x / extent.x * size.x, beside.y / extent.y * size.y};
    return flat * flatness + projected * (1 - flatness);
}

std::optional<float> LocationPointer::GetClosestUIPolyIntersection(Vector2 from, Vector2 to) const {
    std::optional<float> closest;
    for (const UIPath& path : locationPointerManager->UIPoly()) {
        const std::vector<Vector2>& points = path.GetPathPoints();
        for (size_t i = 1; i < points.size(); ++i) {
            const Vector2 at = MathUtility::GetParametricLineIntersectionValues(from, to, points[i - 1], points[i]);
            // If the lines are parallel, the values are infinite or NaN, and these comparisons fail.
            if (at.x >= 0 && at.x <= 1 && at.y >= 0 && at.y <= 1 && (!closest || at.x < *closest))
                closest = at.x;
        }
    }
    return closest;
}

void LocationPointer::TurnArrow(Vector2 direction) {
    const float angle = direction.Magnitude() > 1e-5f ? std::atan2(direction.x, -direction.y) : 0;
    arrowTransform->SetLocalEulerAngles({0, 0, angle * 180 / std::numbers::pi_v<float>});
}

void LocationPointer::UpdateOffScreen() {
    if (std::exchange(isOnScreen, false)) {
        pendingDisappear.Kill();
        animControl->TriggerAppearAnimation();
    }
    SetTappable(true);
}

void LocationPointer::UpdateOnScreen() {
    if (!std::exchange(isOnScreen, true)) {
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
