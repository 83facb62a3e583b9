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

/// Contains false while a tile is being fetched from the server. Contains true when that has succeeded or failed, or if
/// it isn't necessary.
using WorldStateRequest = Ref<ObservableObject<bool>>;

void WhenAnswered(const WorldStateRequest& request, Callback<> action) {
    if (request->Val())
        action();
    else
        request->Observe(action);
}

/// Moves the camera to the tile. While another scene is active, does nothing and drops `onDidMove`.
void MoveCamera(RealmCoordinate tile, Completion<> onDidMove) {
    const Handle<RealmSceneController> scene = RealmSceneController::Current();
    if (!scene)
        return;
    const auto move = [=] { scene->GetCameraController().MoveCameraToTarget(tile, /*animated=*/true, {}, onDidMove); };
    scene->WhenSettled({scene, move});
}

void GoToAndFocusOnTile(RealmCoordinate tile) {
    RealmService::GoToRealmLocation(tile.x, tile.y, [tile] {
        const Ref<MultiSite> known = RealmService::GetSiteAt(tile);
        RealmService::FocusOnMultiSite(known ? known : New<MultiSite>(tile));
    });
}

void OpenMenuOfStaticTarget(RealmSceneController& scene, const Ref<RealmObject>& target, int x, int y, int z) {
    Ref<Site> site = target.As<Site>();
    if (const Ref<Activity> activity = target.As<Activity>())
        site = RealmService::GetSiteAt(activity->x, activity->y, activity->z);
    else if (!target)
        site = RealmService::GetSiteAt(x, y, z);
    if (site)
        scene.OpenRealmObjectMenu(site);
}

void OpenMenuForSite(int x, int y, const Ref<Site>& site, const Ref<SiteConfig>& siteConfig,
                     const Callback<>& dismissAction) {
    if (!site)
        return RealmService::GoToRealmLocation(x, y);
    const Ref<MultiSite> building = RealmService::GetSiteAt(x, y);
    if (!building || building->sitesByZCoordinate.Count() < 2)
        return RealmService::OpenMenuForRealmLocation(x, y);
    if (!IRealmScene::current)
        return;
    IRealmScene::current->FetchInteriorTypeAndZone({x, y}, [=](int interiorType, int zone) {
        IRealmScene::current->EnterMultiSite(interiorType, building, zone, siteConfig, dismissAction,
                                             [=] { RealmService::OnEnterMultisite(site, siteConfig); });
    });
}

std::optional<std::string> CurrentScene() {
    using Scenes = SceneTransitionController;
    return Scenes::GetActiveScene(
        {Scenes::HomeSceneItemName, Scenes::RealmSceneItemName, Scenes::MultiSiteSceneItemName});
}

std::vector<ViewHash> OpenDialogs() {
    std::vector<ViewHash> views;
    const ViewManager* manager = ViewManager::TryInstance();
    if (!manager)
        return views;
    for (const std::string& layer : manager->LayerGroupMap().At("close_all_dialogs")->layerNames)
        std::ranges::copy(manager->GetAllViewsInLayer(layer), std::back_inserter(views));
    return views;
}

/// Counts the trips to places in the city. If the number has changed when the server answers, `IfStillHere` knows that
/// the player has gone elsewhere.
int trips = 0;

/// Returns a callback for the server's answer. It runs `action`, unless the player has gone elsewhere or opened a
/// dialog in the meantime.
template <class Action>
auto IfStillHere(Action action) {
    return [=, origin = CurrentScene(), trip = ++trips, dialogs = OpenDialogs()](const auto&... args) {
        const auto wasOpen = [&](ViewHash view) { return std::ranges::count(dialogs, view) > 0; };
        if (CurrentScene() == origin && trip == trips && std::ranges::all_of(OpenDialogs(), wasOpen))
            action(args...);
    };
}

std::string TextParameter(const Ref<NavigationHint>& hint, std::string_view key) {
    return hint && !hint->name.empty() ? hint->GetParameter(key).AsOr<std::string>() : "";
}

} // namespace

Handle<RealmCameraController> RealmService::GetRealmCameraController() {
    const Handle<RealmSceneController> scene = RealmSceneController::Current();
    return scene ? &scene->GetCameraController() : nullptr;
}

void RealmService::GoToRealmLocation(int x, int y, Completion<> onDidMove) {
    ++trips;
    const auto move = [=] { MoveCamera({x, y}, onDidMove); };
    if (SceneTransitionController::IsRealmSceneRunning())
        move();
    else
        SceneTransitionController::Instance().TransitionToRealm({}, move);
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
    const auto request = New<ObservableObject<bool>>(target != nullptr);
    const Handle<RealmSceneController> shown = &scene;
    const auto refresh = [=] { WorldService::RefreshWorldState(request, target, x, y); };
    const auto openMenu = [=] {
        if (shown)
            WhenAnswered(request, {shown, [=] { OpenMenuOfStaticTarget(*shown, target, x, y, z); }});
    };
    camera.MoveCameraToTarget({x, y}, /*animated=*/true, refresh, openMenu);
}

void RealmService::OpenMenuForRealmLocation(int x, int y) {
    const Ref<MultiSite> known = GetSiteAt(x, y);
    const auto request = New<ObservableObject<bool>>(known && !known->sitesByZCoordinate.IsEmpty());
    if (!request->Val())
        WorldService::RefreshWorldState(request, nullptr, x, y);
    WhenAnswered(request, IfStillHere([=] { GoToAndFocusOnTile({x, y}); }));
}

void RealmService::OpenMenuForRealmLocation(int x, int y, int z, const Ref<SiteConfig>& siteConfig,
                                            const Callback<>& dismissAction) {
    const Ref<Site> known = GetSiteAt(x, y, z);
    const auto request = New<ObservableObject<bool>>(known != nullptr);
    WorldService::RefreshWorldState(request, known, x, y);
    WhenAnswered(request, IfStillHere([=] { OpenMenuForSite(x, y, GetSiteAt(x, y, z), siteConfig, dismissAction); }));
}

void RealmService::EnterMultiSite(int interiorType, const Ref<MultiSite>& multiSite, int zone,
                                  const ViewLayerPair& multiSiteView, const Callback<>& dismissAction,
                                  Completion<> onEnter) {
    const Ref<MultiSite> active = IRealmScene::current ? IRealmScene::current->ActiveInterior() : nullptr;
    if (!ShouldUseInteriorScene(interiorType))
        ViewManager::Instance().PresentView(multiSiteView, {multiSite, dismissAction});
    else if (active && active->xyCoordinate == multiSite->xyCoordinate)
        onEnter();
    else
        SceneTransitionController::Instance().TransitionToMultiSite(interiorType, multiSite, zone, {}, onEnter);
}

void RealmService::OnEnterMultisite(const Ref<Site>& site, const Ref<SiteConfig>& siteConfig) {
    const auto openMenu = [=] {
        if (const std::optional<ViewLayerPair> view = siteConfig->GetViewForSite(*site))
            ViewManager::Instance().PresentView(*view, {site, Callback<>()});
    };
    if (const auto interior = SceneTransitionController::GetActiveMultiSiteInteriorController())
        interior->MoveCameraToSite(site->z, nullptr, openMenu);
}

bool RealmService::ShouldUseInteriorScene(int interiorType) {
    const Ref<MultiSiteInteriorConfig>& interiors = SceneTransitionController::Instance().multiSiteInteriorConfig;
    return interiors && !interiors->GetTemplateAddressForInteriorType(interiorType).empty();
}

void RealmService::GetInstancedSite(std::optional<ScopeInfo> scopeInfo, const SiteFound& success,
                                    std::optional<SiteType> siteType, std::optional<int> siteTechTreeId,
                                    const SearchFailed& failure) {
    const auto* known = scopeInfo ? RealmStore::Instance().instancedSites.Find(*scopeInfo) : nullptr;
    for (const Ref<Site>& site : known ? known->Values() : std::vector<Ref<Site>>()) {
        if ((!siteType || site->GetSiteType() == siteType) && (!siteTechTreeId || site->level == siteTechTreeId))
            return success(site);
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
    const Ref<Object> owner = success.Owner();
    WorldService::FindSiteWithBackOff(
        filter, owner ? WorldService::SiteFound(owner, onAnswer) : WorldService::SiteFound(onAnswer), failure);
}

void RealmService::GoToInstancedSite(std::optional<ScopeInfo> scopeInfo, std::optional<SiteType> siteType,
                                     std::optional<int> siteTechTreeId) {
    const auto goThere = [](const Ref<Site>& site) {
        ViewManager::Instance().DismissAllNavigableViews();
        GoToRealmLocation(site->x, site->y);
    };
    GetInstancedSite(scopeInfo, IfStillHere(goThere), siteType, siteTechTreeId);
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
