/*
 * Turns requests for the home, the realm or a building's interior into calls to
 * `AddressableSceneManager`, and remembers the current and the previous scene so that a visit to
 * another home can lead back. In `OnStart` it makes itself the manager's transition controller,
 * and passes the calls for the transition's display on to `loadingController`, which must be set
 * by then. The static queries ask the manager what is running or loaded. Separately, it keeps the
 * overlay cameras sorted by priority and publishes the list to observers.
 */
#include "game/common/scenes/scene_transition_controller.h"

#include "app/metrics/shared_metrics_manager.h"
#include "engine/assets/assets.h"
#include "engine/camera/camera.h"
#include "engine/data/type_registry.h"
#include "foundation/logging/logging.h"
#include "game/common/scenes/loading_controller.h"
#include "game/core/stores/config_store.h"
#include "game/home/model/home_site.h"
#include "game/home/records/home_scene_transition_type.h"
#include "game/realm/model/multi_site.h"
#include "game/realm/scene/interior/multi_site_interior_config.h"
#include "game/realm/scene/interior/multi_site_interior_controller.h"
#include "game/realm/scene/interior/multi_site_interior_scene_controller.h"
#include "runtime/fields.h"
#include "ui/assets/asset_manager.h"

#include <algorithm>

namespace Pellory {

void OverlayCameraConfig::Describe(Fields<OverlayCameraConfig>& fields) {
    fields.Add("camera", &OverlayCameraConfig::overlayCamera).Add("priority", &OverlayCameraConfig::priority);
}

bool PelloryScenePersistenceDelegate::ShouldPersistScene(const AddressableSceneItem& item) {
    const Ref<DeviceConfig>& device = ConfigStore::Instance().GetDeviceConfig();
    // Without a device configuration, this check is skipped and the two scenes below persist.
    if (device && device->ShouldUnloadScenes())
        return false;
    // These are the scenes' own names, not the `SceneItemName` constants or the addresses from
    // `SceneItemAddress`. The home isn't listed, so it doesn't persist.
    return item.sceneName == "Core/Scenes/Realm/Realm" || item.sceneName == "Core/Scenes/Realm/MultiSiteInterior";
}

void SceneTransitionController::Describe(Fields<SceneTransitionController>& fields) {
    // Only the interiors' configuration is described here. The other public members, such as
    // `loadingController` and `onSceneLost`, are set at run time.
    fields.Add("interiors", &SceneTransitionController::multiSiteInteriorConfig);
}

void SceneTransitionController::OnCreate() {
    SetInstance(this);
    // `LoadPersistentScene` loads in `Single` mode, which would otherwise destroy this node
    // together with the scene it belongs to.
    Node().SurviveSceneLoads();
}

void SceneTransitionController::OnStart() {
    AddressableSceneManager& scenes = AddressableSceneManager::Instance();
    scenes.transitionController = this;
    scenes.scenePersistenceDelegate = New<PelloryScenePersistenceDelegate>();
}

// Maps the short names to the addresses under which the scene items are loaded. A new scene needs
// a branch here as well as a constant, or `TransitionToScene` rejects its name.
std::optional<std::string> SceneTransitionController::SceneItemAddress(std::string_view sceneName) {
    if (sceneName == HomeSceneItemName)
        return "Core/Scenes/Home/HomeSceneItem";
    if (sceneName == RealmSceneItemName)
        return "Core/Scenes/Realm/RealmSceneItem";
    if (sceneName == MultiSiteSceneItemName)
        return "Core/Scenes/Realm/MultiSiteSceneItem";
    return std::nullopt;
}

void SceneTransitionController::TransitionToScene(std::string sceneName, Completion<> onStart, Completion<> onVisible,
                                                  Completion<> onComplete, ErrorCallback onError, ListRef args) {
    const std::optional<std::string> address = SceneItemAddress(sceneName);
    // An unknown name ends here, before the scene history changes. Only the log tells of it, since
    // none of the callbacks runs.
    if (!address)
        return Logging::LogError("Transitioning to undefined scene: {0}", sceneName);
    // A caller's own callback replaces the default completely, so `onSceneLost` is then not called
    // from here.
    if (!onError)
        onError = {this, &SceneTransitionController::OnTransitionFailed};
    // The transition itself downloads the scene's missing assets.
    CancelPreloadSceneItemAssets(sceneName);
    // Shifts the history by one step. If the realm is current and the home is requested, the realm
    // and its arguments become `previousScene` and the home becomes `currentScene`. After the very
    // first transition, `previousScene` is still empty.
    previousScene = std::exchange(currentScene, {sceneName, args});
    AddressableSceneManager::Instance().PresentScene(
        *address, New<SceneLoadingHandle>(onStart, onVisible, onComplete, onError, args));
    SharedMetricsManager::LogScreen(sceneName);
}

void SceneTransitionController::OnTransitionFailed(const Ref<SceneLoadingHandle>& request) {
    // If a request with a navigation target ends in an error, the previous scene has already been dismissed, and there
    // is nothing left to show. Otherwise the player can continue in the previous scene.
    if (request->loadingState == SceneState::ERROR && request->navigationTarget)
        onSceneLost();
}

void SceneTransitionController::TransitionToRealm(Completion<> onStart, Completion<> onVisible,
                                                  Completion<> onComplete) {
    TransitionToScene(RealmSceneItemName, onStart, onVisible, onComplete);
}

void SceneTransitionController::TransitionToHome(Completion<> onStart, Completion<> onVisible, Completion<> onComplete,
                                                 ErrorCallback onError) {
    // The first argument tells the home scene how it is entered. Here it is the player's own home,
    // while `TransitionToHomeSite` passes `ToNeighbour` and the site.
    TransitionToScene(HomeSceneItemName, onStart, onVisible, onComplete, onError, {HomeSceneTransitionType::ToOwner});
}

void SceneTransitionController::TransitionToHomeSite(const Ref<HomeSite>& homeSite, Completion<> onStart,
                                                     Completion<> onVisible, Completion<> onComplete,
                                                     ErrorCallback onError) {
    TransitionToScene(HomeSceneItemName, onStart, onVisible, onComplete, onError,
                      {HomeSceneTransitionType::ToNeighbour, homeSite});
}

void SceneTransitionController::TransitionFromHomeSite(Completion<> onStart, Completion<> onVisible,
                                                       Completion<> onComplete, ErrorCallback onError) {
    // The player leaves another player's home, and returns to the previous scene. If that was a home, too, they return
    // to their own.
    const auto& [sceneName, args] = previousScene;
    // The name is empty until a second transition has begun, because the first one only moves the
    // initial empty entry here.
    if (sceneName.empty())
        return Logging::LogError(
            "Transitioning to undefined previous scene that's null or empty. Cancelling transition.");
    // `sceneName` and `args` refer to `previousScene`, which `TransitionToScene` overwrites. This
    // works because it takes both by value. Coming from the realm, the player returns there with
    // the realm's original arguments. Coming from a home, the old arguments are dropped, since
    // they could name another neighbour's site, and `FromNeighbour` is passed instead.
    TransitionToScene(sceneName, onStart, onVisible, onComplete, onError,
                      sceneName == HomeSceneItemName ? ListRef{HomeSceneTransitionType::FromNeighbour} : args);
}

void SceneTransitionController::TransitionToMultiSite(int interiorType, const Ref<MultiSite>& multiSite, int zone,
                                                      Completion<> onStart, Completion<> onVisible,
                                                      Completion<> onComplete) {
    // The arguments are told apart by position, so their order must stay in step with the code
    // that reads them. The empty `onError` selects `OnTransitionFailed`.
    TransitionToScene(MultiSiteSceneItemName, onStart, onVisible, onComplete, /*onError=*/{},
                      {interiorType, multiSite, zone});
}

bool SceneTransitionController::IsSceneRunning(const std::string& sceneName) {
    // `TryInstance` lets this query be made while no scene manager exists. The answer is then
    // false.
    const AddressableSceneManager* scenes = AddressableSceneManager::TryInstance();
    return scenes && scenes->IsSceneRunning(sceneName);
}

bool SceneTransitionController::IsHomeSceneLoaded() {
    const AddressableSceneManager* scenes = AddressableSceneManager::TryInstance();
    // This is stricter than `IsHomeSceneRunning`, as it asks for the `LOADED` state itself.
    return scenes && scenes->observableLoadingStates.Get(HomeSceneItemName) == SceneState::LOADED;
}

std::optional<std::string> SceneTransitionController::GetActiveScene(const std::vector<std::string>& sceneNames) {
    // The order of `sceneNames` decides if several of the scenes are running. For the home
    // followed by the realm, the realm is returned only if the home isn't running.
    const auto running = std::ranges::find_if(sceneNames, &IsSceneRunning);
    return running != sceneNames.end() ? std::optional(*running) : std::nullopt;
}

Handle<IAddressableSceneController> SceneTransitionController::GetRealmSceneController() {
    const AddressableSceneManager* scenes = AddressableSceneManager::TryInstance();
    return scenes ? scenes->GetActiveSceneController(RealmSceneItemName) : nullptr;
}

Handle<MultiSiteInteriorSceneController>
SceneTransitionController::GetMultiSiteInteriorSceneController(bool checkSceneRunning) {
    const AddressableSceneManager* scenes = AddressableSceneManager::TryInstance();
    // The check is optional because the scene can remain loaded while another one is shown. The
    // preload functions need the controller in just that state.
    if (!scenes || (checkSceneRunning && !IsMultiSiteSceneRunning()))
        return nullptr;
    // Asks for the loaded controller, whereas `GetRealmSceneController` asks for the active one.
    // With the active one, preloading couldn't reach a scene in the background.
    return scenes->GetLoadedSceneController(MultiSiteSceneItemName).As<MultiSiteInteriorSceneController>();
}

Handle<MultiSiteInteriorController> SceneTransitionController::GetActiveMultiSiteInteriorController() {
    const Handle<MultiSiteInteriorSceneController> scene =
        GetMultiSiteInteriorSceneController(/*checkSceneRunning=*/true);
    return scene ? scene->GetActiveInteriorController() : nullptr;
}

bool SceneTransitionController::IsMultiSiteRunning(RealmCoordinate xy) {
    const Handle<MultiSiteInteriorSceneController> scene =
        GetMultiSiteInteriorSceneController(/*checkSceneRunning=*/true);
    return scene && scene->IsShowingMultiSite(xy);
}

void SceneTransitionController::PreloadMultiSite(int interiorType) {
    // A running interior scene is ruled out first, so the lookup below can pass false. If the
    // scene isn't loaded either, the call does nothing and logs nothing.
    if (IsMultiSiteSceneRunning())
        Logging::LogWarning("Cannot preload MultiSite while interior scene is running");
    else if (const auto scene = GetMultiSiteInteriorSceneController(/*checkSceneRunning=*/false))
        scene->OnPreload(interiorType);
}

void SceneTransitionController::CancelMultiSitePreload() {
    if (IsMultiSiteSceneRunning())
        Logging::LogWarning("Cannot cancel MultiSite preload while interior scene is running");
    else if (const auto scene = GetMultiSiteInteriorSceneController(/*checkSceneRunning=*/false))
        scene->OnCancelPreload();
}

Ref<Task> SceneTransitionController::LoadPersistentScene() {
    // This goes straight to `SceneManager`, not through `TransitionToScene`, so `currentScene` and
    // `previousScene` keep their values.
    return SceneManager::LoadScene(PersistentSceneName, LoadSceneMode::Single);
}

Ref<Task> SceneTransitionController::UnloadPersistentScene() {
    // Cleared before the unloading begins, so that nobody gets the controller of a vanishing scene
    // from this member.
    persistentSceneController = nullptr;
    const Handle<Scene> scene = SceneManager::GetSceneByName(PersistentSceneName);
    return scene ? SceneManager::UnloadScene(scene) : Task::Completed();
}

void SceneTransitionController::LoadNarrativeScene() {
    // `Additive` keeps the scenes that are already loaded. The handle is stored because
    // `UnloadNarrativeScene` needs it.
    narrativeSceneHandle = AssetManager::LoadScene(NarrativeSceneAddress, LoadSceneMode::Additive);
}

Ref<Task> SceneTransitionController::UnloadNarrativeScene() {
    // The handle is null before the first load, and has no scene as its result until a load has
    // succeeded.
    if (!narrativeSceneHandle || !narrativeSceneHandle->ResultAs<Scene>())
        return Task::Completed();
    return AssetManager::UnloadScene(narrativeSceneHandle);
}

void SceneTransitionController::RegisterOverlayCamera(const Handle<Camera>& overlayCamera, int priority) {
    // The map is keyed by priority, so a camera that changes its priority would otherwise be
    // listed twice. If it moves from 1 to 5, entry 1 is erased here and entry 5 is written below,
    // replacing any camera there.
    RemoveOverlayCamera(overlayCamera);
    overlayCameraPriorityOrder[priority] = overlayCamera;
    observableOverlayCameraList.NotifyObserversSafe(GetOverlayCameras());
}

void SceneTransitionController::RegisterOverlayCameras(const std::vector<OverlayCameraConfig>& overlayCameraConfigs) {
    for (const auto& [camera, priority] : overlayCameraConfigs) {
        RemoveOverlayCamera(camera);
        // Unlike the assignment in `RegisterOverlayCamera`, `emplace` leaves an existing entry
        // alone and reports failure. Two entries of the same list with equal priorities therefore
        // also throw. Registering an unchanged list again succeeds, because each camera's old
        // entry is erased first.
        if (!overlayCameraPriorityOrder.emplace(priority, camera).second)
            throw ArgumentError(Format("Another overlay camera has the priority {0}", priority));
    }
    // Notifies once after the loop, so observers don't see a partly registered list.
    observableOverlayCameraList.NotifyObserversSafe(GetOverlayCameras());
}

void SceneTransitionController::RemoveOverlayCamera(const Handle<Camera>& overlayCamera) {
    // Searches by camera, since the key is the priority. This doesn't notify observers; both
    // callers do so once they have added the new entries.
    std::erase_if(overlayCameraPriorityOrder, [&](const auto& entry) { return entry.second == overlayCamera; });
}

SceneTransitionController::Cameras SceneTransitionController::GetOverlayCameras() const {
    Cameras cameras;
    // `std::map` iterates in ascending order of its keys. Cameras registered with 10, 0 and 5 come
    // out as 0, 5, 10, so the last one draws on top.
    for (const auto& [priority, camera] : overlayCameraPriorityOrder)
        cameras.push_back(camera);
    return cameras;
}

bool SceneTransitionController::DoesSupportActiveTransition() const {
    // This and the functions below only forward to `loadingController`. The persistent scene must
    // therefore have set it before the manager plays a transition.
    return loadingController->DoesSupportActiveTransition();
}

Ref<Task> SceneTransitionController::PlayDismiss() {
    return loadingController->PlayDismiss();
}

Ref<Task> SceneTransitionController::PrepActiveTransition() {
    return loadingController->PrepActiveTransition();
}

void SceneTransitionController::UpdateTransitionText(const std::string& text,
                                                     const std::vector<std::string>& arguments) {
    loadingController->UpdateTransitionText(text, arguments);
}

void SceneTransitionController::UpdateTransitionProgress(float progress) {
    loadingController->UpdateTransitionProgress(progress);
}

Ref<Task> SceneTransitionController::PlayPresent() {
    return loadingController->PlayPresent();
}

Ref<Task> SceneTransitionController::PlayActiveTransition() {
    return loadingController->PlayActiveTransition();
}

const Registration sceneTransitionController([](TypeRegistry& types) { types.Add<SceneTransitionController>(); });

} // namespace Pellory
