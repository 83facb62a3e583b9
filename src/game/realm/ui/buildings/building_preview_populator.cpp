/*
 * Fills the preview of a building with its name, visitors and interior picture, and handles the
 * buttons that lead inside or to the march selection. `RuntimeSetup` unpacks what `BuildArgs` has
 * packed and may start to preload the interior. While the view is populated, changes of the
 * building, its zone or its marches, and a timer, all lead to `RefreshMultiSiteInfo`, which
 * rebuilds the widget data. `xy` stays fixed as the key for the building and its marches, while
 * newer records replace `multiSite`.
 */
#include "game/realm/ui/buildings/building_preview_populator.h"

#include "engine/data/type_registry.h"
#include "foundation/localization/localized_string.h"
#include "game/chat/ui/share_coordinate_child_populator.h"
#include "game/common/scenes/scene_transition_controller.h"
#include "game/common/toasts/pellory_toast_manager.h"
#include "game/core/stores/config_store.h"
#include "game/heroes/ui/ui_hero_service.h"
#include "game/realm/model/multi_site.h"
#include "game/realm/model/realm_service.h"
#include "game/realm/model/realm_store.h"
#include "game/realm/records/interior.h"
#include "game/realm/ui/buildings/visitor_pins.h"
#include "game/realm/ui/coordinates/realm_coordinate_child_populator.h"
#include "game/realm/ui/march/march_selection_dialog_populator.h"
#include "runtime/fields.h"
#include "ui/views/view_manager.h"

namespace Pellory {
namespace {

using Scenes = SceneTransitionController;

// A missing device config counts as keeping scenes loaded. Only a config whose
// `ShouldUnloadScenes` is true makes this return false, and then `RuntimeSetup` doesn't preload.
bool KeepsScenesLoaded() {
    const Ref<DeviceConfig>& device = ConfigStore::Instance().GetDeviceConfig();
    return !device || !device->ShouldUnloadScenes();
}

void ShowMarchErrorToast(const LocalizedString& reason) {
    PelloryToastManager::Instance().ShowToastToPlayer(ToastType::MarchError, reason);
}

} // namespace

// The order must match the `ReadArguments` call in `RuntimeSetup`, which takes the values by
// position. Only the last one is optional there.
ListRef BuildingPreviewPopulator::BuildArgs(int interiorType, const Handle<ZoneObservable>& zone,
                                            const Ref<MultiSite>& building, const Callback<>& onDisappear) {
    return {interiorType, zone, building, onDisappear};
}

void BuildingPreviewPopulator::RuntimeInitialize() {
    using Self = BuildingPreviewPopulator;
    AddCallback("on_march_lobby", &Self::MarchToLobby);
    AddCallback("on_go_inside", &Self::GoInside);
    GetViewController()->AddDidTransitionEventListener({this, &Self::OnDidTransition});
}

void BuildingPreviewPopulator::DesignerInitialize() {
    ViewWidgetPopulator::DesignerInitialize();
    AddCallback("on_march_lobby", [this] { ViewManager::Instance().PresentView(marchSelectViewLayerPair); });
}

void BuildingPreviewPopulator::RuntimeSetup(const ListRef& args) {
    ReadArguments(args, interiorType, zoneObservable, multiSite, Optional(onDisappear));
    // The building argument must not be null, because it is dereferenced here. The coordinate is
    // kept apart from the record, since `StartRuntimePopulating` needs it to find a newer record
    // of the same building.
    xy = multiSite->xyCoordinate;
    // Kept in a member so that `OnDidTransition` cancels a preload only if this view has asked for
    // one.
    isPreloading = RealmService::ShouldUseInteriorScene(interiorType) && KeepsScenesLoaded();
    if (isPreloading)
        Scenes::Instance().PreloadMultiSite(interiorType);
}

void BuildingPreviewPopulator::StartRuntimePopulating() {
    using Self = BuildingPreviewPopulator;
    RealmStore& store = RealmStore::Instance();
    // Gets the building's current record, because the building may have changed or disappeared while another view hid
    // this one.
    if (const Ref<MultiSite> current = store.sitesByCoordinateMap.Get(xy))
        multiSite = current;
    else
        return DismissView();
    observations.ObserveKey(store.sitesByCoordinateMap, xy, {this, &Self::OnMultiSiteUpdate});
    // The zone may be absent. Then `Zone()` is empty, and the view gets no interior picture.
    if (zoneObservable)
        observations.Observe(*zoneObservable, {this, &Self::RefreshMultiSiteInfo});
    widgetData["realm_coordinates"] = RealmCoordinateChildPopulator::Populate(xy);
    const auto onName = [this](const std::string& name) {
        if (IsDestroyed()) // `GetBuildingName` takes a `Completion`, which runs even after the view has been destroyed.
            return;
        widgetData["building_name_text"] = name;
        SetDirty();
    };
    MultiSiteExtension::GetBuildingName(*multiSite, {this, onName});
    // The first call comes at once, so `multiSite` must already hold the current record here.
    // Later calls follow changes of the marches at this coordinate.
    CallNowAndOnChange(&Self::RefreshMultiSiteInfo, KeyIn(store.marchesInvolvingRealmCoordinate, xy));
}

void BuildingPreviewPopulator::StopRuntimePopulating() {
    // A pending timer could otherwise refresh a view that is no longer populated. The first
    // refresh after a return schedules a new one.
    scheduledRefresh.Cancel();
    onDisappear.InvokeIfSet();
}

void BuildingPreviewPopulator::OnMultiSiteUpdate(const Ref<MultiSite>&, const Ref<MultiSite>& newBuilding) {
    if (newBuilding) {
        multiSite = newBuilding;
        RefreshMultiSiteInfo();
    } else {
        DismissView();
    }
}

// Rebuilds all these values together, so the callers needn't say what has changed. The name isn't
// among them, because `StartRuntimePopulating` requests it separately.
void BuildingPreviewPopulator::RefreshMultiSiteInfo() {
    widgetData["share_coordinate"] = ShareCoordinateChildPopulator::Populate(multiSite);
    widgetData["type_list"] = ListRef(); // The list is for a rival's tags.
    widgetData["site_count"] = multiSite->sitesByZCoordinate.Count();
    widgetData["navigation_link_params"] = MultiSiteExtension::GetNavigationLinkParams(*multiSite);
    const Ref<Site> lobby = MultiSiteExtension::GetLobby(*multiSite);
    widgetData["is_occupied_by_me"] = lobby && RealmService::GetUserMarchToSite(lobby->Key());

    const std::vector<Ref<March>> visitors = MultiSiteMarchUtils::GetPrioritizedMarchesInMultiSite(xy);
    widgetData["visitor_count"] = visitors.size();
    // The count of hidden visitors and the pins must use the same list and the same limit to agree
    // with each other. `visitor_count` includes the hidden ones.
    widgetData["extra_visitor_count"] = VisitorPins::CountHidden(visitors, maxVisitorsDisplayed);
    widgetData["razeze_list"] = VisitorPins::Create(visitors, maxVisitorsDisplayed);

    // An interior type of 0, the member's default, counts as unknown. In that case, or without a
    // zone, no mapping is looked up and the picture's address is empty.
    const bool isInteriorKnown = Zone() && interiorType != 0;
    const Ref<InteriorMapping> mapping =
        isInteriorKnown ? InteriorMappingUtils::GetInteriorMapping(interiorType, *Zone()) : nullptr;
    widgetData["interior_img"] = mapping ? InteriorMappingExtension::GetBackgroundAddress(*mapping) : "";
    // Updates the visitors when the next one comes or leaves. The store needn't change at that moment.
    scheduledRefresh.Schedule(MultiSiteMarchUtils::GetNextMarchDepartureOrArrivalDateTime(xy),
                              {this, &BuildingPreviewPopulator::RefreshMultiSiteInfo});
    SetDirty();
}

void BuildingPreviewPopulator::MarchToLobby() {
    if (!UIHeroService::ValidateSendableHeroesAvailable()) // If no hero has a room, this shows a toast of its own.
        return ShowMarchErrorToast("All razezes are busy right now!");
    if (const Ref<Site> lobby = MultiSiteExtension::GetLobby(*multiSite))
        ViewManager::Instance().PresentView(marchSelectViewLayerPair, MarchSelectionDialogPopulator::BuildArgs(
                                                                          lobby, /*conflictType=*/{}, Intent::IDLE));
    else
        ShowMarchErrorToast("This location does not have a lobby!");
}

void BuildingPreviewPopulator::GoInside() {
    // Ignores a second tap, because the building is already being opened.
    if (multiSiteEntered)
        return;
    // This must be set before `DismissView`. The dismissal leads to `OnDidTransition`, which would
    // otherwise take the view for abandoned and cancel the preload of the very interior that is
    // being entered.
    multiSiteEntered = true;
    // If the interior can't be shown as a scene, this opens the view with the list of sites.
    RealmService::EnterMultiSite(interiorType, multiSite, Zone().value_or(0), multiSiteListViewLayerPair,
                                 /*onSiteListDismissed=*/{}, /*onEnter=*/{});
    DismissView();
}

// Only a dismissal ends the preload. If another view merely covers this one, loading goes on,
// because the player can come back and still go inside.
void BuildingPreviewPopulator::OnDidTransition(TransitionType transition) {
    // The view was closed without the player going inside, so the interior isn't needed.
    if (transition == TransitionType::Dismiss && isPreloading && !multiSiteEntered)
        Scenes::Instance().CancelMultiSitePreload();
}

void BuildingPreviewPopulator::Describe(Fields<BuildingPreviewPopulator>& fields) {
    using Self = BuildingPreviewPopulator;
    fields.Inherit<ViewWidgetPopulator>()
        .Add("multiSiteList", &Self::multiSiteListViewLayerPair)
        .Add("marchSelect", &Self::marchSelectViewLayerPair)
        .Add("maxVisitorsDisplayed", &Self::maxVisitorsDisplayed);
}

const Registration buildingPreviewPopulator([](TypeRegistry& types) { types.Add<BuildingPreviewPopulator>(); });

} // namespace Pellory
