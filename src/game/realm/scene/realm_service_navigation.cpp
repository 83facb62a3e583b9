#include "game/common/scenes/scene_transition_controller.h"
#include "game/realm/model/calls/world_service.h"
#include "game/realm/model/marches/march_extension.h"
#include "game/realm/model/realm_scene.h"
#include "game/realm/model/realm_service.h"
#include "game/realm/model/realm_store.h"
#include "game/realm/records/world_state_packet.h"
#include "game/realm/scene/interior/multi_site_interior_config.h"
#include "game/realm/scene/interior/multi_site_interior_controller.h"
#include "game/realm/scene/realm_camera_controller.h"
#include "game/realm/scene/realm_scene_controller.h"
#include "game/realm/ui/site_config.h"
#include "ui/navigation/navigation_hint.h"
#include "ui/views/view_manager.h"
#include "ui/views/view_manager_layer_config.h"

namespace Pellory {
namespace {

/// `isAnswered` contains false while a tile is being fetched from the server. It contains true when that has succeeded
/// or failed, or if it isn't necessary.
void WhenAnswered(const Ref<ObservableObject<bool>>& isAnswered, Callback<> action) {
    if (isAnswered->Val())
        action();
    else
        isAnswered->Observe(action);
}

/// Moves the camera to the tile. While another scene is active, does nothing and drops `onDidMove`.
void MoveCamera(RealmCoordinate tile, Completion<> onDidMove) {
    const Handle<RealmSceneController> scene = RealmSceneController::Current();
    if (!scene)
        return;
    const auto move = [=] {
        scene->GetCameraController().MoveCameraToTarget(tile, /*animated=*/true, /*onWillTranslate=*/{}, onDidMove);
    };
    scene->CloseMinimapThen({scene, move});
}

void GoToAndFocusOnTile(RealmCoordinate tile) {
    RealmService::GoToRealmLocation(tile.x, tile.y, [tile] {
        // The camera only needs the tile, so an empty `MultiSite` is enough for a tile without sites.
        const Ref<MultiSite> storedSites = RealmService::GetSiteAt(tile);
        RealmService::FocusOnMultiSite(storedSites ? storedSites : New<MultiSite>(tile));
    });
}

/// `target` is a site, an activity, or null for the site at these coordinates. It is never a march, which could move.
void OpenMenuOfStaticTarget(RealmSceneController& scene, const Ref<RealmObject>& target, int x, int y, int z) {
    Ref<Site> site = target.As<Site>();
    if (const Ref<Activity> activity = target.As<Activity>())
        site = RealmService::GetSiteAt(activity->x, activity->y, activity->z);
    else if (!target)
        site = RealmService::GetSiteAt(x, y, z);
    if (site)
        scene.OpenRealmObjectMenu(site);
}

/// Opens the menu of the site, inside the building if the tile has several sites. If this building has no interior
/// scene, only lists its sites. If `site` is null, only goes to the tile.
void OpenSiteMenuOrGoToTile(int x, int y, const Ref<Site>& site, const Ref<SiteConfig>& siteConfig,
                            const Callback<>& onSiteListDismissed) {
    if (!site)
        return RealmService::GoToRealmLocation(x, y);
    const Ref<MultiSite> building = RealmService::GetSiteAt(x, y);
    const bool hasSeveralSites = building && building->sitesByZCoordinate.Count() >= 2;
    if (!hasSeveralSites)
        return RealmService::OpenMenuForRealmLocation(x, y); // This overload also moves the camera to the tile.
    if (!IRealmScene::current)
        return;
    IRealmScene::current->FetchInteriorTypeAndZone({x, y}, [=](int interiorType, int zone) {
        IRealmScene::current->EnterMultiSite(interiorType, building, zone, siteConfig, onSiteListDismissed,
                                             [=] { RealmService::OnEnterMultisite(site, siteConfig); });
    });
}

std::optional<std::string> CurrentScene() {
    using Scenes = SceneTransitionController;
    return Scenes::GetActiveScene(
        {Scenes::HomeSceneItemName, Scenes::RealmSceneItemName, Scenes::MultiSiteSceneItemName});
}

std::vector<ViewHash> ShownDialogs() {
    constexpr const char* dialogLayerGroup = "close_all_dialogs";
    std::vector<ViewHash> views;
    const ViewManager* manager = ViewManager::TryInstance();
    if (!manager)
        return views;
    for (const std::string& layer : manager->LayerGroupMap().At(dialogLayerGroup)->layerNames)
        std::ranges::copy(manager->GetAllViewsInLayer(layer), std::back_inserter(views));
    return views;
}

/// The number that `BeginNavigationRequest` has returned last.
int latestRequest = 0;

/// Returns the number of a new request to take the player somewhere. Earlier callbacks of `IfStillWanted` then do
/// nothing.
int BeginNavigationRequest() {
    return ++latestRequest;
}

/// Returns a callback that runs `action`, unless there is a newer request, another scene or a new dialog by then.
template <class Action>
auto IfStillWanted(int thisRequest, Action action) {
    return [=, sceneAtStart = CurrentScene(), dialogsAtStart = ShownDialogs()](const auto&... args) {
        const auto wasShownAtStart = [&](ViewHash view) { return std::ranges::count(dialogsAtStart, view) > 0; };
        const bool hasNewDialog = !std::ranges::all_of(ShownDialogs(), wasShownAtStart);
        if (CurrentScene() == sceneAtStart && thisRequest == latestRequest && !hasNewDialog)
            action(args...);
    };
}

std::string TextParameter(const Ref<NavigationHint>& hint, std::string_view key) {
    return hint && !hint->name.empty() ? hint->GetParameter(key).AsOrDefault<std::string>() : "";
}

} // namespace

Handle<RealmCameraController> RealmService::GetRealmCameraController() {
    const Handle<RealmSceneController> scene = RealmSceneController::Current();
    return scene ? &scene->GetCameraController() : nullptr;
}

void RealmService::GoToRealmLocation(int x, int y, Completion<> onDidMove) {
    BeginNavigationRequest(); // Earlier callbacks of `IfStillWanted` then no longer take the player elsewhere.
    const auto move = [=] { MoveCamera({x, y}, onDidMove); };
    if (SceneTransitionController::IsRealmSceneRunning())
        move();
    else
        SceneTransitionController::Instance().TransitionToRealm(/*onStart=*/{}, move);
}

void RealmService::FocusOnRealmObject(const Ref<RealmObject>& realmObject) {
    const Ref<March> march = realmObject.As<March>();
    if (const Handle<RealmSceneController> scene = RealmSceneController::Current())
        scene->SetCameraTarget(march ? MarchExtension::GetMarchToDisplay(march) : realmObject);
}

void RealmService::FocusOnMultiSite(const Ref<MultiSite>& multiSite) {
    if (const Handle<RealmSceneController> scene = RealmSceneController::Current())
        scene->SetCameraTarget(multiSite);
}

void RealmService::CenterAndOpenMenu(RealmSceneController& scene, RealmCameraController& camera, int x, int y, int z,
                                     const Ref<RealmObject>& target) {
    if (target.Is<March>())
        return FocusOnRealmObject(target);
    // The menu opens when the camera has arrived. If the target is unknown, it also waits for the server's answer.
    const auto isAnswered = New<ObservableObject<bool>>(target != nullptr);
    const Handle<RealmSceneController> sceneHandle = &scene;
    const auto fetchTile = [=] {
        if (!target)
            WorldService::RefreshWorldState(isAnswered, /*target=*/nullptr, x, y);
    };
    const auto openMenu = [=] {
        if (sceneHandle)
            WhenAnswered(isAnswered, {sceneHandle, [=] { OpenMenuOfStaticTarget(*sceneHandle, target, x, y, z); }});
    };
    camera.MoveCameraToTarget({x, y}, /*animated=*/true, /*onWillTranslate=*/fetchTile, /*onDidTranslate=*/openMenu);
}

void RealmService::OpenMenuForRealmLocation(int x, int y) {
    const Ref<MultiSite> storedSites = GetSiteAt(x, y);
    const auto isAnswered = New<ObservableObject<bool>>(storedSites && !storedSites->sitesByZCoordinate.IsEmpty());
    if (!isAnswered->Val())
        WorldService::RefreshWorldState(isAnswered, /*target=*/nullptr, x, y);
    WhenAnswered(isAnswered, IfStillWanted(BeginNavigationRequest(), [=] { GoToAndFocusOnTile({x, y}); }));
}

void RealmService::OpenMenuForRealmLocation(int x, int y, int z, const Ref<SiteConfig>& siteConfig,
                                            const Callback<>& onSiteListDismissed) {
    const Ref<Site> storedSite = GetSiteAt(x, y, z);
    const auto isAnswered = New<ObservableObject<bool>>(storedSite != nullptr);
    if (!storedSite) // Asks the server for the sites on the tile.
        WorldService::RefreshWorldState(isAnswered, /*target=*/nullptr, x, y);
    const auto openMenu = [=] { OpenSiteMenuOrGoToTile(x, y, GetSiteAt(x, y, z), siteConfig, onSiteListDismissed); };
    WhenAnswered(isAnswered, IfStillWanted(BeginNavigationRequest(), openMenu));
}

void RealmService::EnterMultiSite(int interiorType, const Ref<MultiSite>& multiSite, int zone,
                                  const ViewLayerPair& multiSiteView, const Callback<>& onSiteListDismissed,
                                  Completion<> onEnter) {
    const Ref<MultiSite> enteredSite = IRealmScene::current ? IRealmScene::current->ActiveInterior() : nullptr;
    // A building without an interior scene can't be entered. The player sees the list of its sites instead.
    if (!ShouldUseInteriorScene(interiorType))
        ViewManager::Instance().PresentView(multiSiteView, {multiSite, onSiteListDismissed});
    else if (enteredSite && enteredSite->xyCoordinate == multiSite->xyCoordinate)
        onEnter();
    else
        SceneTransitionController::Instance().TransitionToMultiSite(interiorType, multiSite, zone, /*onStart=*/{},
                                                                    onEnter);
}

void RealmService::OnEnterMultisite(const Ref<Site>& site, const Ref<SiteConfig>& siteConfig) {
    const auto openMenu = [=] {
        if (const std::optional<ViewLayerPair> view = siteConfig->GetViewForSite(*site))
            ViewManager::Instance().PresentView(*view, {site, /*onDismissed=*/Callback<>()});
    };
    if (const auto interior = SceneTransitionController::GetActiveMultiSiteInteriorController())
        interior->MoveCameraToSite(site->z, /*march=*/nullptr, openMenu);
}

bool RealmService::ShouldUseInteriorScene(int interiorType) {
    const Ref<MultiSiteInteriorConfig>& interiors = SceneTransitionController::Instance().multiSiteInteriorConfig;
    return interiors && !interiors->GetTemplateAddressForInteriorType(interiorType).empty();
}

void RealmService::GetInstancedSite(std::optional<ScopeInfo> scopeInfo, const SiteFoundCallback& success,
                                    std::optional<SiteType> siteType, std::optional<int> siteTechTreeId,
                                    const SearchFailedCallback& failure) {
    // `scopeInfo` can name the quest or event for which the site exists. The `level` of such a site is the id of its
    // definition in the tech tree.
    const auto matches = [&](const Site& site) {
        return (!siteType || site.GetSiteType() == siteType) && (!siteTechTreeId || site.level == siteTechTreeId);
    };
    if (const auto* storedSites = scopeInfo ? RealmStore::Instance().instancedSites.Find(*scopeInfo) : nullptr) {
        for (const Ref<Site>& site : storedSites->Values()) {
            if (matches(*site))
                return success(site);
        }
    }

    SiteFilter filter{.siteObjectType = siteType};
    if (siteTechTreeId)
        filter.techTreeIds = {*siteTechTreeId};
    if (scopeInfo) {
        filter.scope = scopeInfo->scope;
        filter.scopeId = scopeInfo->scopeId;
    }
    const auto onAnswer = [success](const Ref<WorldStatePacketWrapper>& packet) {
        if (const Ref<Site> site = FirstSiteOf(*packet))
            success(site);
    };
    // The search ends when the owner of `success` is destroyed, if there is one.
    const Ref<Object> owner = success.Owner();
    const auto onSiteFound =
        owner ? WorldService::SiteFoundCallback(owner, onAnswer) : WorldService::SiteFoundCallback(onAnswer);
    WorldService::FindSiteWithBackOff(filter, onSiteFound, failure);
}

void RealmService::GoToInstancedSite(std::optional<ScopeInfo> scopeInfo, std::optional<SiteType> siteType,
                                     std::optional<int> siteTechTreeId) {
    // `scopeInfo` can name the quest or event for which the site exists.
    const auto goThere = [](const Ref<Site>& site) {
        ViewManager::Instance().DismissAllNavigableViews();
        GoToRealmLocation(site->x, site->y);
    };
    GetInstancedSite(scopeInfo, IfStillWanted(BeginNavigationRequest(), goThere), siteType, siteTechTreeId);
}

Ref<Site> RealmService::FirstSiteOf(const WorldStatePacketWrapper& packet) {
    if (packet.worldState) {
        for (const auto& [key, site] : packet.worldState->sites) {
            if (site)
                return site;
        }
    }
    return nullptr;
}

std::optional<SiteType> RealmService::GetSiteTypeForNavigationHint(const Ref<NavigationHint>& hint) {
    return TryParseEnum<SiteType>(TextParameter(hint, SiteExtension::NAVIGATION_LINK_SITE_TYPE_KEY));
}

std::optional<int> RealmService::GetTargetIdForNavigationHint(const Ref<NavigationHint>& hint) {
    return TryParse<int>(TextParameter(hint, SiteExtension::NAVIGATION_LINK_TARGET_ID_KEY));
}

} // namespace Pellory
