#pragma once

#include "engine/tween/tween.h"
#include "foundation/pools/poolable_ui_object.h"
#include "game/realm/scene/pointers/image_loader.h"
#include "ui/camera/camera_event_controller.h"

namespace Engine {
class CanvasGroup;
class Text;
} // namespace Engine

namespace Nuvo {
class BaseCameraController;
}

namespace Pellory {

class ILocationPointerManager;
class LocationPointerAnimationController;

/// How a pointer at the edge of the screen looks and behaves.
struct LocationPointerLook {
    /// The pointer's picture. If its address is empty, `pointerIconAddress` is used.
    AssetReference pointerSpriteReference = {};
    std::optional<std::string> pointerIconAddress = {};
    std::optional<std::string> overlayIconAddress = {};
    /// Whether the pointer always stays right above its target, instead of at the edge of the screen. It then doesn't
    /// disappear.
    bool staysAboveTarget = false;
    bool displayDistanceUI = false;
    /// How long the pointer stays visible after its target has come into view. In seconds.
    float autoHideDelay = 0;
};

/// Points to something that belongs to the player, such as a march, while it is out of view. The pointer stays at the
/// edge of the screen, without covering the controls there. Its parent must have a `RectTransform` as large as the
/// screen.
class LocationPointer : public Component, public IPoolableLifecycleListener {
public:
    static constexpr float DEFAULT_HIDE_DELAY = 2;
    static constexpr float DYNAMIC_MODE_OFFSET_Y = 120;
    static constexpr float STATIC_MODE_OFFSET_Y = 54;
    static constexpr float PAD_UI = 40;

    /// Updates the look and the position of the pointer. This may be called in every frame, since it does little while
    /// the look stays the same.
    void UpdatePointer(ILocationPointerManager& manager, const LocationPointerLook& look);
    /// Updates the pointer's position. This runs automatically when the camera moves, and must be called when the
    /// controls on the screen have changed.
    void OnCameraViewUpdate();

    /// Whether the pointer has reached the place above its target. Not updated for a pointer that always stays above
    /// its target.
    bool IsOnScreen() const { return isTargetOnScreen; }
    /// Removes the pointer from the screen, and puts it back into its object pool.
    void Despawn();

    void OnInstantiated() override;
    void OnSpawned() override;
    void OnDespawned() override;
    void OnBeforeDestroy() override;

    /// Runs when the player taps the pointer.
    virtual void OnClick() = 0;

    static void Describe(Fields<LocationPointer>& fields);

protected:
    /// Returns the camera that shows the target, or null if the target's scene isn't shown.
    virtual Handle<BaseCameraController> FindCamera() const = 0;
    virtual Vector3 GetTargetWorldPosition() const = 0;
    /// Overrides show how long a march takes to the target.
    virtual void UpdateDistance(Vector3 /*targetPosition*/) {}

    Handle<BaseCameraController> cameraController;
    Handle<SceneNode> distanceContainer;
    Handle<Text> distanceLabel;

private:
    void TryInitializeCameraData();
    void SetCameraObserved(bool isObserved);

    Vector2 WorldToGuiSpace(Vector3 worldPosition) const;
    Vector2 GetTargetGUIPosition(Vector3 worldPosition) const;
    Vector2 PositionWithoutPerspective(Vector3 worldPosition) const;
    /// Returns where the line from `from` to `to` first crosses the border of the area in which the pointer can be. The
    /// result is a fraction of the line's length, or null if the line doesn't cross the border.
    std::optional<float> GetClosestUIPolyIntersection(Vector2 from, Vector2 to) const;
    void TurnArrow(Vector2 direction);

    void UpdateOffScreen();
    void UpdateOnScreen();
    void SetTappable(bool isTappable);

    Handle<PoolableUIObject> poolObject;
    Handle<LocationPointerAnimationController> animControl;
    Handle<SceneNode> arrowTransform;
    Handle<CanvasGroup> icon;
    Handle<CanvasGroup> overlayIcon;
    Ref<ImageLoader> pointerImageLoader;
    Ref<ImageLoader> overlayImageLoader;

    Handle<ICameraEventController> cameraEvents;
    Handle<ILocationPointerManager> locationPointerManager;
    float autoHideDelay = 0;
    float offsetY = DYNAMIC_MODE_OFFSET_Y;
    bool staysAboveTarget = false;
    bool isTargetOnScreen = false;
    Tween pendingDisappear;
};

} // namespace Pellory
