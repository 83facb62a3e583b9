#pragma once

#include "engine/scene/component.h"
#include "ui/scenes/scene_contracts.h"
#include "ui/views/view_hash.h"
#include "ui/views/view_layer_pair.h"

namespace Engine {
class Camera;
}

namespace Nuvo {
class AddressableWidgetAssetProvider;
struct ViewManagerLayerConfigGroup;
} // namespace Nuvo

namespace Pellory {

class HomeAgentManager;
class HomeSceneLayerManager;
class HomeStoreAdapter;
class RoomLayerController;
class RoomLayoutManager;

/// Controls the home scene, which shows the player's own home or another player's home. The scene's arguments are a
/// `HomeSceneTransitionType` and, for another player's home, the `HomeSite`.
class HomeSceneController final : public Component, public IAddressableSceneController {
public:
    HomeSceneController();
    ~HomeSceneController() override;

    bool ShouldReloadScene(const ListRef& args) override;
    Ref<IOperationHandle> PrepBeforePresent(const ListRef& args) override;
    void OnWillPresent() override;
    void OnDidPresent() override;
    void OnWillDismiss() override;
    void OnDidDismiss() override;
    Ref<IOperationHandle> CleanupAfterDismiss() override;

    static void Describe(Fields<HomeSceneController>& fields);

protected:
    void OnCreate() override;

private:
    void ShowOwnerMode();
    void ShowNeighbourMode();
    void DisableAllViewsAboveHud() const;
    void OnNeighbourHudDidDismiss();
    Routine LeaveNeighbour();
    void OnOverlayCameraUpdate(const std::vector<Handle<Camera>>& overlayCameras);
    void OnFullScreenUpdate();

    Handle<Camera> sceneBaseCamera;
    /// Draws the canvases that are part of the 3D scene.
    Handle<Camera> sceneUIOverlayCamera;
    ViewLayerPair homeHudViewPair;
    ViewLayerPair neighbourHomeHudViewPair;
    Ref<AddressableWidgetAssetProvider> assetProvider;
    /// This and the next component control the main floor.
    Handle<RoomLayerController> roomLayerController;
    Handle<RoomLayoutManager> roomLayerManager;
    Handle<HomeSceneLayerManager> homeSceneLayerManager;
    Handle<HomeAgentManager> homeAgentManager;
    /// The nodes that are only needed in the player's own home. They are destroyed if the scene shows another player's
    /// home.
    std::vector<Handle<SceneNode>> objectsOnlyForOwner;
    Ref<ViewManagerLayerConfigGroup> hudViewLayerConfigGroup;

    Ref<HomeStoreAdapter> homeStoreAdapter;
    std::optional<ViewHash> homeHudHash;
    uint32_t defaultCullingMask = 0;
};

} // namespace Pellory
