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

/// Runs the home scene, as the player's own home or as a neighbour's. Its arguments are a
/// `HomeSceneTransitionType` and, for a visit, the `HomeSite`.
class HomeSceneController final : public Component, public IAddressableSceneController {
public:
    HomeSceneController();
    ~HomeSceneController() override;

    bool ShouldReloadScene(const ValueList& args) override;
    Ref<IOperationHandle> PrepBeforePresent(const ValueList& args) override;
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
    /// Draws the canvases that stand in the scene.
    Handle<Camera> sceneUIOverlayCamera;
    ViewLayerPair homeHudViewPair;
    ViewLayerPair neighbourHomeHudViewPair;
    Ref<AddressableWidgetAssetProvider> assetProvider;
    /// These two are the main floor's.
    Handle<RoomLayerController> roomLayerController;
    Handle<RoomLayoutManager> roomLayerManager;
    Handle<HomeSceneLayerManager> homeSceneLayerManager;
    Handle<HomeAgentManager> homeAgentManager;
    /// What only the owner's home has.
    std::vector<Handle<SceneNode>> neighbourRedundantObjects;
    Ref<ViewManagerLayerConfigGroup> hudViewLayerConfigGroup;

    Ref<HomeStoreAdapter> homeStoreAdapter;
    std::optional<ViewHash> homeHudHash;
    uint32_t defaultCullingMask = 0;
};

} // namespace Pellory
