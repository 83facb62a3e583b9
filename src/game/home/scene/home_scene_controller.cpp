#include "game/home/scene/home_scene_controller.h"

#include "engine/camera/camera.h"
#include "engine/data/type_registry.h"
#include "game/boot/pellory_application.h"
#include "game/common/scenes/scene_transition_controller.h"
#include "game/common/scenes/vignette_controller.h"
#include "game/home/model/home_site.h"
#include "game/home/model/home_store_adapter.h"
#include "game/home/records/home_scene_transition_type.h"
#include "game/home/scene/agents/home_agent_manager.h"
#include "game/home/scene/home_scene_layer_manager.h"
#include "game/home/scene/room_layout.h"
#include "runtime/fields.h"
#include "ui/assets/addressable_widget_asset_provider.h"
#include "ui/assets/operation_handle_container.h"
#include "ui/views/view_manager.h"
#include "ui/views/view_manager_layer_config.h"

#include <algorithm>

namespace Pellory {

HomeSceneController::HomeSceneController() = default;
HomeSceneController::~HomeSceneController() = default;

void HomeSceneController::OnCreate() {
    defaultCullingMask = sceneBaseCamera->CullingMask();
}

bool HomeSceneController::ShouldReloadScene(const ListRef& args) {
    return !args.IsEmpty() && args[0].As<HomeSceneTransitionType>() != HomeSceneTransitionType::ToOwner;
}

Ref<IOperationHandle> HomeSceneController::PrepBeforePresent(const ListRef& args) {
    // This doesn't happen in the game, because the scene's file sets the provider.
    if (!assetProvider)
        return nullptr;
    if (const auto neighbourHome = args.Get(1).AsOrDefault<Ref<HomeSite>>())
        homeStoreAdapter = New<HomeStoreNeighbourAdapter>(neighbourHome);
    else
        homeStoreAdapter = New<HomeStoreOwnerAdapter>();
    // The rooms of the main floor are inactive at first. They need `homeStoreAdapter` to show their furniture.
    roomLayerController->Node().SetActive(true);
    roomLayerController->SetHomeStoreAdapter(homeStoreAdapter);
    roomLayerController->PreloadWidgets();
    homeStoreAdapter->Initialize();
    return New<OperationHandleContainer>(assetProvider->GetActiveOperations());
}

void HomeSceneController::OnWillPresent() {
    SceneTransitionController& transitions = SceneTransitionController::Instance();
    transitions.observableOverlayCameraList.Observe({this, &HomeSceneController::OnOverlayCameraUpdate});
    OnOverlayCameraUpdate(transitions.GetOverlayCameras());
    ViewManager::Instance().hasFullScreenViewObservable.Observe({this, &HomeSceneController::OnFullScreenUpdate});
    homeStoreAdapter->IsOwnerMode() ? ShowOwnerMode() : ShowNeighbourMode();
}

void HomeSceneController::OnDidPresent() {
    homeAgentManager->StartObserving();
}

void HomeSceneController::OnWillDismiss() {
    homeAgentManager->StopObserving();
    homeSceneLayerManager->ReleaseFocus();
    VignetteController::Instance().Unfocus();
    ViewManager& views = ViewManager::Instance();
    // A visit hides the usual HUD. `homeHudHash` is another HUD, which belongs to the home.
    views.UnhideViewsInLayerGroup(hudViewLayerConfigGroup);
    if (const std::optional<ViewHash> hud = std::exchange(homeHudHash, std::nullopt))
        views.DismissView(*hud);
}

void HomeSceneController::OnDidDismiss() {
    SceneTransitionController::Instance().observableOverlayCameraList.RemoveObservation(
        {this, &HomeSceneController::OnOverlayCameraUpdate});
    ViewManager::Instance().hasFullScreenViewObservable.RemoveObservation(
        {this, &HomeSceneController::OnFullScreenUpdate});
    // Ends the focus a second time, after `OnWillDismiss`. An answer of the server may have focused a room while the
    // next scene was already covering the home.
    homeSceneLayerManager->ReleaseFocus();
}

Ref<IOperationHandle> HomeSceneController::CleanupAfterDismiss() {
    return nullptr;
}

void HomeSceneController::ShowOwnerMode() {
    homeSceneLayerManager->layersDisabled = false;
    homeHudHash = ViewManager::Instance().PresentView(homeHudViewPair);
}

void HomeSceneController::ShowNeighbourMode() {
    for (const Handle<SceneNode>& node : std::exchange(objectsOnlyForOwner, {}))
        node->Destroy();
    homeAgentManager->Node().SetActive(false);
    // Visitors only see the main floor, so they can't change to another one.
    homeSceneLayerManager->layersDisabled = true;
    // Rooms usually hide a part of the HUD while they have the focus. This isn't necessary during a visit, because the
    // player's whole HUD is hidden.
    roomLayerManager->SetHideViewLayerGroupEnabled(false);
    DisableAllViewsAboveHud();

    ViewManager& views = ViewManager::Instance();
    views.HideViewsInLayerGroup(hudViewLayerConfigGroup);
    homeHudHash = views.PresentView(
        neighbourHomeHudViewPair, {homeStoreAdapter, Callback<>(this, &HomeSceneController::OnNeighbourHudDidDismiss)});
}

void HomeSceneController::DisableAllViewsAboveHud() const {
    const std::vector<Ref<ViewManagerLayerConfig>> layers = hudViewLayerConfigGroup->LayerConfigs();
    const auto topHudLayer = std::ranges::max_element(layers, {}, &ViewManagerLayerConfig::sortingOrder);
    if (topHudLayer != layers.end())
        ViewManager::Instance().DismissAllViewsAboveLayer((*topHudLayer)->key);
}

void HomeSceneController::OnNeighbourHudDidDismiss() {
    // Returns to the previous scene only if the player has closed the HUD, and not if it has closed because another
    // scene replaces this home or the game restarts.
    if (homeHudHash && !PelloryApplication::IsRestarting())
        StartRoutine(LeaveNeighbour());
}

Routine HomeSceneController::LeaveNeighbour() {
    // Waits until the home is fully shown, because no other scene can be requested before.
    co_await Until([] { return SceneTransitionController::Instance().IsHomeSceneLoaded(); });
    SceneTransitionController::Instance().TransitionFromHomeSite();
}

void HomeSceneController::OnOverlayCameraUpdate(const std::vector<Handle<Camera>>& overlayCameras) {
    std::vector stack{sceneUIOverlayCamera};
    stack.insert(stack.end(), overlayCameras.begin(), overlayCameras.end());
    sceneBaseCamera->SetStack(std::move(stack));
}

void HomeSceneController::OnFullScreenUpdate() {
    const bool isCovered = ViewManager::Instance().hasFullScreenViewObservable;
    sceneBaseCamera->SetCullingMask(isCovered ? 0 : defaultCullingMask);
    sceneUIOverlayCamera->SetEnabled(!isCovered);
}

void HomeSceneController::Describe(Fields<HomeSceneController>& fields) {
    using Self = HomeSceneController;
    fields.Add("sceneBaseCamera", &Self::sceneBaseCamera)
        .Add("sceneUIOverlayCamera", &Self::sceneUIOverlayCamera)
        .Add("homeHud", &Self::homeHudViewPair)
        .Add("neighbourHomeHud", &Self::neighbourHomeHudViewPair)
        .Add("assetProvider", &Self::assetProvider)
        .Add("roomLayerController", &Self::roomLayerController)
        .Add("roomLayerManager", &Self::roomLayerManager)
        .Add("homeSceneLayerManager", &Self::homeSceneLayerManager)
        .Add("homeAgentManager", &Self::homeAgentManager)
        .Add("neighbourRedundantObjects", &Self::objectsOnlyForOwner)
        .Add("hudLayers", &Self::hudViewLayerConfigGroup);
}

const Registration homeSceneController([](TypeRegistry& types) { types.Add<HomeSceneController>(); });

} // namespace Pellory
