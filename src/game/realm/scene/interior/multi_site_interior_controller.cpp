/*
 * Runs a visit to one building's interior, from setup to hiding. `Setup` must come first, because
 * the later steps read the building from `multiSite`. `OnPrepShow` then registers the observers,
 * presents the HUD and starts the populator, `OnShow` turns on the camera and starts the
 * characters, and `OnHide` undoes both steps. Requests to move the camera get a position from
 * `agentManager` and end in `FocusOn`.
 */
#include "game/realm/scene/interior/multi_site_interior_controller.h"

#include "engine/camera/camera.h"
#include "engine/data/type_registry.h"
#include "foundation/logging/logging.h"
#include "game/common/scenes/base_camera_input_controller.h"
#include "game/common/scenes/scene_transition_controller.h"
#include "game/home/scene/interior_camera_controller.h"
#include "game/realm/model/marches/march_extension.h"
#include "game/realm/model/realm_scene.h"
#include "game/realm/scene/interior/multi_site_interior_agent_manager.h"
#include "game/realm/scene/pointers/multi_site_interior_scene_discovery_manager.h"
#include "game/realm/ui/buildings/multi_site_interior_populator.h"
#include "runtime/fields.h"
#include "ui/views/view_manager.h"
#include "ui/views/view_manager_layer_config.h"

namespace Pellory {

MultiSiteInteriorAgentManager& MultiSiteInteriorController::GetAgentManager() const {
    return *agentManager;
}

InteriorCameraController& MultiSiteInteriorController::GetInteriorCamera() const {
    return *interiorCamera;
}

void MultiSiteInteriorController::OnCreate() {
    interiorCamera = interiorBaseCamera->GetComponent<InteriorCameraController>();
    cameraInputController = interiorBaseCamera->GetComponent<BaseCameraInputController>();
    // Keeps the mask that the camera starts with, because `OnFullScreenUpdate` overwrites it with
    // 0 and needs this value to restore it.
    defaultCullingMask = interiorBaseCamera->CullingMask();
}

void MultiSiteInteriorController::Setup(int newInteriorType, Ref<MultiSite> newMultiSite, int newZone) {
    interiorType = newInteriorType;
    multiSite = std::move(newMultiSite);
    zone = newZone;
    // `multiSite` must be set before this, because `GetRealmCoordinate` dereferences it.
    agentManager->SetTile(GetRealmCoordinate());
}

RealmCoordinate MultiSiteInteriorController::GetRealmCoordinate() const {
    return multiSite->xyCoordinate;
}

void MultiSiteInteriorController::OnPrepShow() {
    SceneTransitionController& transitions = SceneTransitionController::Instance();
    transitions.observableOverlayCameraList.Observe({this, &MultiSiteInteriorController::OnOverlayCameraUpdate});
    // Builds the camera stack from the current list, so that it doesn't depend on a later change
    // of the list.
    OnOverlayCameraUpdate(transitions.GetOverlayCameras());
    ViewManager& views = ViewManager::Instance();
    views.hasFullScreenViewObservable.Observe({this, &MultiSiteInteriorController::OnFullScreenUpdate});
    views.HideViewsInLayerGroup(layerGroupToHide);
    interiorHud = views.PresentView(interiorHudViewPair, {multiSite});
    interiorPopulator->Setup({multiSite, interiorType, zone});
    interiorPopulator->StartPopulating();
    // Requests the building's tile again, because the store may have dropped it while the player was visiting a home.
    const auto [x, y] = GetRealmCoordinate();
    // Both bounds are equal on each axis, so the range is a single tile. For a building at (12,
    // 7), left and right are 12, and bottom and top are 7.
    IRealmScene::OnRangeNeeded.Invoke({.left = x, .right = x, .bottom = y, .top = y});
}

void MultiSiteInteriorController::OnShow() {
    interiorBaseCamera->SetEnabled(true);
    cameraInputController->SetEnabled(true);
    OnFullScreenUpdate(); // Draws nothing yet if a full-screen view covers the building.
    agentManager->StartUp(multiSite);
    pointerManager->StartUp(multiSite, *agentManager);
    interiorPopulator->NavigateToSiteIfNeeded();
}

void MultiSiteInteriorController::OnHide() {
    SceneTransitionController::Instance().observableOverlayCameraList.RemoveObservation(
        {this, &MultiSiteInteriorController::OnOverlayCameraUpdate});
    ViewManager& views = ViewManager::Instance();
    // This must not stay registered after hiding: when a full-screen view closes,
    // `OnFullScreenUpdate` would turn the overlay camera on again.
    views.hasFullScreenViewObservable.RemoveObservation({this, &MultiSiteInteriorController::OnFullScreenUpdate});
    interiorBaseCamera->SetEnabled(false);
    cameraInputController->SetEnabled(false);
    interiorUIOverlayCamera->SetEnabled(false);
    views.UnhideViewsInLayerGroup(layerGroupToHide);
    // Clears the member before dismissing the view, so a second call finds no HUD and dismisses
    // nothing.
    if (const std::optional<ViewHash> hud = std::exchange(interiorHud, std::nullopt))
        views.DismissView(*hud);
    interiorPopulator->StopPopulating();
    agentManager->Stop();
    pointerManager->Stop();
}

void MultiSiteInteriorController::MoveCameraToSite(int z, const Ref<March>& march, Callback<> onDidGainFocus) {
    FocusOn(agentManager->GetPrimaryPosition(z, march), std::move(onDidGainFocus));
}

void MultiSiteInteriorController::TrackMarch(const Ref<March>& march) {
    if (!march)
        return Logging::LogError("March to track is null. Ignoring");
    const RealmCoordinate destination = MarchExtension::GetDestinationCoordinate(*march);
    // `destinationZ` is only a floor number. Without this check, a march to floor 3 of another
    // building would move the camera to floor 3 of this one.
    if (destination == GetRealmCoordinate())
        return MoveCameraToSite(march->destinationZ, march);
    Logging::LogError("March to track has the wrong destination coordinate {0}. Coordinate for multisite is {1}",
                      destination, GetRealmCoordinate());
}

void MultiSiteInteriorController::MoveCameraToMarch(RealmKey marchKey) {
    if (const std::optional<Vector3> position = agentManager->GetWorldPositionOfMarch(marchKey))
        FocusOn(*position);
}

// The target holds a fixed position, so the camera doesn't follow a hero who walks on afterwards.
void MultiSiteInteriorController::FocusOn(Vector3 position, Callback<> onDidGainFocus) {
    const auto target = New<CameraFocusTarget>(position, BaseCameraController::normalizedScreenCenter,
                                               /*zoomMultiplier=*/1, /*animated=*/true,
                                               CameraFocusCallbacks{.onDidGainFocus = onDidGainFocus});
    interiorCamera->SetCameraTarget(target, /*focus=*/false);
}

void MultiSiteInteriorController::OnOverlayCameraUpdate(const std::vector<Handle<Camera>>& overlayCameras) {
    // The interior's own overlay camera comes first in the stack, before those of the transitions.
    // The stack is built anew each time, so cameras that have left the list drop out.
    std::vector stack{interiorUIOverlayCamera};
    stack.insert(stack.end(), overlayCameras.begin(), overlayCameras.end());
    interiorBaseCamera->SetStack(std::move(stack));
}

void MultiSiteInteriorController::OnFullScreenUpdate() {
    const bool isCovered = ViewManager::Instance().hasFullScreenViewObservable;
    // With a mask of 0 the base camera stays enabled but draws no layers. The overlay camera has
    // no such mask here, so it is switched off as a whole.
    interiorBaseCamera->SetCullingMask(isCovered ? 0 : defaultCullingMask);
    interiorUIOverlayCamera->SetEnabled(!isCovered);
}

// `interiorCamera` and `cameraInputController` are not listed, because `OnCreate` gets them from
// the base camera.
void MultiSiteInteriorController::Describe(Fields<MultiSiteInteriorController>& fields) {
    using Self = MultiSiteInteriorController;
    fields.Add("baseCamera", &Self::interiorBaseCamera)
        .Add("overlayCamera", &Self::interiorUIOverlayCamera)
        .Add("hides", &Self::layerGroupToHide)
        .Add("hud", &Self::interiorHudViewPair)
        .Add("populator", &Self::interiorPopulator)
        .Add("agentManager", &Self::agentManager)
        .Add("pointers", &Self::pointerManager);
}

const Registration multiSiteInteriorController([](TypeRegistry& types) { types.Add<MultiSiteInteriorController>(); });

} // namespace Pellory
