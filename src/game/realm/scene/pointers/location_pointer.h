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

/// What a screen-edge pointer shows, and how it behaves.
struct LocationPointerLook {
    /// Takes the place of the other icon when it names an asset.
    AssetReference pointerSpriteReference = {};
    std::optional<std::string> pointerIconAddress = {};
    std::optional<std::string> overlayIconAddress = {};
    /// Stays above its target, wherever that is, and always shows.
    bool isStatic = false;
    bool displayDistanceUI = false;
    /// In seconds, from when its target comes into view until it goes.
    float autoHideDelay = 0;
};

/// Shows where something of the player's is. It stands at the edge of the free part of the screen while its target is
/// off the screen, and goes when that comes into view. It lives in a pool whose rectangle covers the screen.
class LocationPointer : public Component, public IPoolableLifecycleListener {
public:
    static constexpr float DEFAULT_HIDE_DELAY = 2;
    static constexpr float DYNAMIC_MODE_OFFSET_Y = 120;
    static constexpr float STATIC_MODE_OFFSET_Y = 54;
    static constexpr float PAD_UI = 40;

    /// Puts it in its place. Cheap while the look stays the same, so it may be called every frame.
    void UpdatePointer(ILocationPointerManager& manager, const LocationPointerLook& look);
    /// The camera or the free area has changed.
    void OnCameraViewUpdate();

    bool IsOnScreen() const { return isOnScreen; }
    /// Gives it back to its pool.
    void Despawn();

    void OnInstantiated() override;
    void OnSpawned() override;
    void OnDespawned() override;
    void OnBeforeDestroy() override;

    /// The player has tapped it.
    virtual void OnClick() = 0;

    static void Describe(Fields<LocationPointer>& fields);

protected:
    /// The camera that its target is seen through; null while that scene is not shown.
    virtual Handle<BaseCameraController> FindCamera() const = 0;
    virtual Vector3 GetTargetWorldPosition() const = 0;
    /// The travel time, as far as there is one to show.
    virtual void UpdateDistance(Vector3 /*targetPosition*/) {}

    Handle<BaseCameraController> cameraController;
    Handle<SceneNode> distanceContainer;
    Handle<Text> distanceLabel;

private:
    void TryInitializeCameraData();
    void SetCameraObserved(bool isObserved);

    Vector2 WorldToGuiSpace(Vector3 worldPosition) const;
    Vector2 GetTargetGUIPosition(Vector3 worldPosition) const;
    /// How far along the way the first outline of the free area is met.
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
    bool isStatic = false;
    bool isOnScreen = false;
    Tween pendingDisappear;
};

} // namespace Pellory
