#include "game/realm/scene/actors/realm_position_actor.h"

#include "engine/camera/camera.h"
#include "engine/data/type_registry.h"
#include "game/realm/model/multi_site.h"
#include "game/realm/model/realm_service.h"
#include "game/realm/model/realm_store.h"
#include "game/realm/records/interior.h"
#include "game/realm/scene/actors/realm_site_visitor.h"
#include "game/realm/scene/map/segment_actor_m3.h"
#include "game/realm/ui/buildings/building_preview_populator.h"
#include "game/realm/ui/overlay_icon_config.h"
#include "game/realm/ui/site_config.h"
#include "runtime/fields.h"
#include "runtime/format.h"
#include "ui/assets/asset_manager.h"
#include "ui/views/view_manager.h"

namespace Pellory {

RealmCoordinate RealmPositionActor::Coordinate() const {
    return GetComponentInParent<SegmentActorM3>()->GetRealmCoordinate(relativeCoordX, relativeCoordY);
}

void RealmPositionActor::OnStart() {
    StartPopulating();
}

void RealmPositionActor::StartPopulating() {
    AbstractWidgetPopulator::StartPopulating();
    if (!useDesignerData)
        UpdateModel(multiSite);
}

void RealmPositionActor::StopPopulating() {
    AbstractWidgetPopulator::StopPopulating();
    rallyObservations.Clear();
    observedLeaderKeys.Clear();
}

void RealmPositionActor::OnDestroy() {
    StopPopulating();
    AbstractWidgetPopulator::OnDestroy();
}

void RealmPositionActor::UpdateModel(const Ref<MultiSite>& newSite) {
    // This also ends all observations of the old sites.
    StopPopulating();
    multiSite = newSite && !newSite->sitesByZCoordinate.IsEmpty() ? newSite : nullptr;
    ShowSites();
    if (!multiSite) {
        // Removes the icons of marches, and the heroes who stood in front of the old building.
        ShowNoMarches();
        return UpdateMultiSiteVisitors();
    }
    RealmStore& store = RealmStore::Instance();
    const Callback<> updateVisitors{this, &RealmPositionActor::UpdateMultiSiteVisitors};
    observations.Observe(multiSite->sitesByZCoordinate, {this, &RealmPositionActor::ShowSites});
    observations.Observe(multiSite->sitesByZCoordinate, updateVisitors);
    observations.Observe(KeyIn(store.marchesInvolvingRealmCoordinate, multiSite->xyCoordinate), updateVisitors);
    observations.Observe(store.userMarches, {this, &RealmPositionActor::OnUserMarchUpdate});
    OnUserMarchUpdate();
}

void RealmPositionActor::ShowSites() {
    // If the last site has disappeared, others may come in the same frame.
    if (multiSite && multiSite->sitesByZCoordinate.IsEmpty()) {
        StartRoutine(ShowNewSitesAfterThisFrame());
        return;
    }
    const std::vector<Ref<Site>> sites = multiSite ? multiSite->sitesByZCoordinate.Values() : std::vector<Ref<Site>>();
    const bool hasInstancedSite =
        std::ranges::any_of(sites, [](const Ref<Site>& site) { return SiteExtension::IsInstanced(*site); });
    singleSite = sites.size() == 1 ? sites.front() : nullptr;
    widgetData["has_site"] = !sites.empty();
    widgetData["has_instanced_site"] = hasInstancedSite;
    widgetData["is_titan_site"] = !hasInstancedSite && std::ranges::any_of(sites, &Site::IsTitanSite);
    widgetData["is_player_site"] = singleSite && singleSite->GetSiteType() == SiteType::USER_CITY;
    const bool isShielded = singleSite && singleSite->IsShielded();
    widgetData["shield_enabled"] = isShielded;
    std::optional<DateTime> shieldEnd;
    if (isShielded && singleSite->stateExpiryTime)
        shieldEnd = DateTime::FromUnixSeconds(*singleSite->stateExpiryTime);
    shieldRefresh.Schedule(shieldEnd, {this, &RealmPositionActor::ShowSites});
    if (singleSite)
        UpdateSite();
    else // On a free plot, this clears the texts of the old sites.
        UpdateBuilding();
    if (multiSite) {
        widgetData["navigation_link_params"] = MultiSiteExtension::GetNavigationLinkParams(*multiSite);
        LoadLabels();
    }
    SetDirty();
    onSiteChanged.Invoke();
}

/// Shows the tile's new sites after the last of the old ones has been removed from the store. Waits until the end of
/// the frame, because the store may receive the new sites in the same frame.
Routine RealmPositionActor::ShowNewSitesAfterThisFrame() {
    co_await EndOfFrame();
    if (multiSite && multiSite->sitesByZCoordinate.IsEmpty())
        UpdateModel(RealmService::GetSiteAt(multiSite->xyCoordinate));
}

void RealmPositionActor::LoadLabels() {
    if (hasLabels)
        return;
    hasLabels = true;
    if (!labelsAddress.empty())
        AssetManager::Instantiate(labelsAddress, /*releaseOnDestroy=*/true, /*callback=*/{}, &Node());
}

void RealmPositionActor::UpdateSite() {
    widgetData["name"] = singleSite->DisplayName();
    widgetData["show_level"] = true;
    widgetData["level"] = singleSite->SiteTypeLevel();
}

void RealmPositionActor::UpdateBuilding() {
    const std::optional<int> zone = GetZone();
    const std::string levelText =
        multiSite && zone && IsBuildingPlot() ? InteriorMappingUtils::GetMultiSiteLevel(interiorType, *zone) : "";
    widgetData["name"] = multiSite ? CreateMultiSiteName() : "";
    widgetData["show_level"] = !levelText.empty();
    widgetData["level"] = levelText;
}

void RealmPositionActor::SetZone(int zone) {
    if (zoneObservable.Val() == zone)
        return;
    zoneObservable.SetVal(zone);
    // The texts of a building with several sites depend on the zone. A single site has texts of its own.
    const bool isBuilding = multiSite && !singleSite;
    if (isBuilding) {
        UpdateBuilding();
        SetDirty();
    }
}

std::string RealmPositionActor::CreateMultiSiteName() const {
    const std::optional<int> zone = GetZone();
    const std::string name =
        zone && IsBuildingPlot() ? InteriorMappingUtils::GetMultiSiteName(interiorType, *zone) : "";
    return name.empty() ? DEFAULT_MULTI_SITE_NAME : name;
}

std::string RealmPositionActor::CreateSiteName() const {
    if (!singleSite)
        return CreateMultiSiteName();
    return Format("Site {0} {1} {2}", SiteTypeExtensions::ToStringCached(singleSite->GetSiteType()),
                  singleSite->objectId, singleSite->name);
}

void RealmPositionActor::ProcessAndObserveZoneData(const ObserverCallback<>& onZoneUpdated) {
    onZoneUpdated();
    zoneObservable.Observe(onZoneUpdated);
}

void RealmPositionActor::StopObservingZoneData(const ObserverCallback<>& onZoneUpdated) {
    zoneObservable.RemoveObservation(onZoneUpdated);
}

void RealmPositionActor::ShowSiteUI(const Handle<Camera>&, const Callback<>& releaseCamera) {
    // The view runs this when it closes, and the preview of a building also when another view covers it. If the camera
    // has already been released, this does nothing, because the camera may now be focused on another place. `Present`
    // releases the camera itself if the view is dismissed before it has loaded.
    const Callback<> onViewClosed{this, [this, releaseCamera] {
                                      if (HasCameraFocus())
                                          releaseCamera.InvokeIfSet();
                                  }};
    // Takes the sites from the store now if the plot hasn't received them yet.
    if (!multiSite)
        UpdateModel(RealmService::GetSiteAt(Coordinate()));
    const bool isEmptyBuilding = !multiSite && IsBuildingPlot();
    if (isEmptyBuilding)
        releaseCamera.InvokeIfSet();
    else if (!multiSite)
        Present(siteConfig->emptyTileViewPair, {Coordinate().x, Coordinate().y, onViewClosed}, releaseCamera);
    else if (singleSite)
        Present(siteConfig->GetViewForSite(*singleSite).value_or(siteConfig->playerSiteSelectionViewPair),
                {singleSite, onViewClosed}, releaseCamera);
    else
        Present(siteConfig->buildingPreviewViewPair,
                BuildingPreviewPopulator::BuildArgs(interiorType, &zoneObservable, multiSite, onViewClosed),
                releaseCamera);
}

void RealmPositionActor::Present(const ViewLayerPair& view, const ListRef& arguments, const Callback<>& releaseCamera) {
    // The view usually releases the camera with a callback in its `arguments`. But if it is dismissed before it has
    // loaded, it never receives them, so this releases the camera instead.
    const auto onDidDismiss = [this, releaseCamera] {
        const bool hadCameraFocus = HasCameraFocus(); // Depends on `openSiteView`, so this comes before the reset.
        openSiteView.reset();
        if (hadCameraFocus)
            releaseCamera.InvokeIfSet();
    };
    openSiteView = ViewManager::Instance().PresentView(view, /*onWillPresent=*/{},
                                                       /*onDidDismiss=*/{this, onDidDismiss}, arguments);
}

bool RealmPositionActor::HasCameraFocus() const {
    // When the camera loses its focus on this plot, `DismissSiteUI` forgets the view. So the view doesn't release the
    // camera a second time.
    return openSiteView.has_value();
}

void RealmPositionActor::DismissSiteUI() {
    if (const auto view = std::exchange(openSiteView, std::nullopt))
        ViewManager::Instance().DismissView(*view);
}

void RealmPositionActor::Describe(Fields<RealmPositionActor>& fields) {
    fields.Inherit<AbstractWidgetPopulator>()
        .Add("x", &RealmPositionActor::relativeCoordX)
        .Add("y", &RealmPositionActor::relativeCoordY)
        .Add("interiorType", &RealmPositionActor::interiorType)
        .Add("siteConfig", &RealmPositionActor::siteConfig)
        .Add("overlayIconConfig", &RealmPositionActor::overlayIconConfig)
        .Add("labels", &RealmPositionActor::labelsAddress);
}

void RealmPositionActor::Wire(RealmPositionActor& actor) {
    actor.visitorRazezeSlots = actor.Node().GetComponentsInChildren<RealmSiteVisitor>(Inactive::Include);
}

const Registration realmPositionActor([](TypeRegistry& types) {
    types.Add<RealmPositionActor>()
        .Wire(&RealmPositionActor::Wire)
        .Method("ShowSiteUI", &RealmPositionActor::ShowSiteUI)
        .Method("DismissSiteUI", &RealmPositionActor::DismissSiteUI);
});

} // namespace Pellory
