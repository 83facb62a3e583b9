/*
 * Feeds the toolbar at the bottom of the screen and handles its buttons. `RuntimeInitialize` puts
 * starting values into `widgetData` and binds the buttons. `StartRuntimePopulating` then ties each
 * group of stores to a handler, which reads the stores anew and passes its results through
 * `SetWidgetData`. The current scene takes a longer path: while the home is the active scene, a
 * separate observation follows its layers, and it is cleared when the home stops running or the
 * populating ends.
 */
#include "game/hud/ui/bottom_hud_populator.h"

#include "app/storage/base_user_key_value_storage.h"
#include "engine/data/type_registry.h"
#include "foundation/localization/localized_string.h"
#include "game/boot/pellory_application.h"
#include "game/common/scenes/persistent_reference_singleton.h"
#include "game/common/scenes/scene_transition_controller.h"
#include "game/common/timers/timer_service.h"
#include "game/common/timers/timer_store.h"
#include "game/common/ui/ui_unfolding_service.h"
#include "game/common/unfolding/unfolding_service.h"
#include "game/common/unfolding/unfolding_store.h"
#include "game/core/stores/connectivity_store.h"
#include "game/groups/model/group_store.h"
#include "game/home/scene/home_scene_layer_manager.h"
#include "game/home/ui/ui_home_service.h"
#include "game/realm/model/multi_site.h"
#include "game/realm/model/realm_scene.h"
#include "game/realm/model/realm_service.h"
#include "game/realm/model/realm_store.h"
#include "game/store/model/catalogue/store_service.h"
#include "game/store/model/catalogue/store_store.h"
#include "net/remote_client.h"
#include "runtime/fields.h"
#include "ui/views/view_layer_pair_extension.h"
#include "ui/views/view_manager.h"

namespace Pellory {
namespace {

using Scenes = SceneTransitionController;

/// The scenes for which the toolbar has a state. If several of them are running, the first one in this list determines
/// the state.
const std::vector<std::string> toolBarSceneNames{Scenes::RealmSceneItemName, Scenes::HomeSceneItemName,
                                                 Scenes::MultiSiteSceneItemName};

// The order of the checks matters. Nothing is reported until the failures exceed the tolerance.
// After that, missing internet is reported before the state of the subscription is considered, and
// the last choice depends on whether the client is reconnecting.
LocalizedString ConnectivityMessage() {
    const ConnectivityStore& connectivity = ConnectivityStore::Instance();
    const bool hasWebSocketFailedTooOften = connectivity.SubscriptionDisconnectedOverTolerance();
    if (!hasWebSocketFailedTooOften)
        return "";
    if (!connectivity.InternetConnected())
        return "Internet's Dead Yo!";
    // With a tolerance of 0, the store may still say that it is connected, although it has already counted a
    // disconnection.
    if (connectivity.SubscriptionConnected())
        return "";
    return PelloryApplication::Instance().GetRemoteClient().Reconnecting() ? "Connection's Weird! Tryna Fix..."
                                                                           : "Skiffline's ded, we pollin now...";
}

/// Returns the marches that concern the player. The player's own marches come first. A march may be in the list
/// twice, such as the player's own march that leads a rally.
RealmService::Marches MarchesThatConcernPlayer() {
    // The order decides who gets a portrait, because the view has a limited number of them. If
    // there are too many marches, those from the end of the list are left out, beginning with the
    // enemy rallies.
    RealmService::Marches all;
    for (const auto& [key, march] : RealmStore::Instance().userMarches)
        all.push_back(march);
    for (const RealmService::Marches& marches :
         {RealmService::GetClanRallyMarches(), RealmService::GetSoloAttackers(),
          RealmService::GetEnemyMarchesToClanMatesThatIShouldBeAwareOf(), RealmService::GetEnemyRallyMarches()})
        all.insert(all.end(), marches.begin(), marches.end());
    return all;
}

/// Whether the first attack on the player is on its way. Stores which attack is the first one, so that this returns
/// false for later attacks.
bool DetectAndStoreFirstAttack() {
    constexpr const char* storageKey = BottomHudPopulator::KEY_FIRST_ATTACK_WARNING_MARCH_KEY;
    for (const Ref<March>& march : RealmService::GetAttackers()) {
        // A march that isn't outbound can't become the stored first attack, and isn't reported as
        // one either.
        if (!march->IsOutbound())
            continue;
        IPersistentKeyValueStorage& storage = BaseUserKeyValueStorage::Instance();
        // The departure time tells two attacks with the same march key apart. If the key reads K,
        // departures at 1000 and 2000 give "K 1000" and "K 2000", and only the stored one matches.
        const std::string attackId = Format("{0} {1}", march->Key().ToString(), march->departureTime);
        // The id is written once and not replaced here. The comparison below therefore stays true
        // on later updates while the first attack is outbound, and not just on the call that
        // stores it.
        if (!storage.HasKey(storageKey))
            storage.SetString(storageKey, attackId);
        if (storage.GetString(storageKey) == attackId)
            return true;
    }
    return false;
}

} // namespace

// This must run before the marches are observed, because their handler indexes `marchItems`
// without checking its size. A second run would append another set of portraits.
void BottomHudPopulator::RuntimeInitialize() {
    // These lines write to `widgetData` directly. Unlike `SetWidgetData`, they don't mark the
    // widget as dirty.
    widgetData["chat_shown"] = true;
    widgetData["internet_state"] = "";
    widgetData["is_connection_poor"] = false;
    widgetData["is_enemy_coming"] = false;
    widgetData["is_first_time_warning_attack"] = false;
    widgetData["highlight_promo_count"] = 0;
    widgetData["current_scene"] = ToolBarItem::HOME;
    widgetData["navigation_link_params"] = DictionaryRef();
    // The next three views are opened through parameters in the widget data, whereas the store,
    // the chat, the timer menu and the attack warning are opened by the callbacks below.
    widgetData["bt_menu_params"] = ViewLayerPairExtension::ToViewParams(mainMenuView);
    widgetData["present_view_args_march_overlay"] = ViewLayerPairExtension::ToViewParams(marchOverlayView);
    widgetData["help_params"] = ViewLayerPairExtension::ToViewParams(timerHelpView);
    // The view always has this number of portraits. It hides those that aren't needed.
    for (int i = 0; i < MAX_MARCH_DISPLAY_COUNT; ++i)
        marchItems.Add(DictionaryRef{{"roomy_thumbnail_img", Value()}});

    AddCallback("on_store_clicked", &BottomHudPopulator::OnStoreClicked);
    AddCallback("on_realm_clicked", &OnRealmClicked);
    // Leaving a building leads back to the city. There, "on_back_to_site_clicked" moves the map to the player's home.
    AddCallback("on_multisite_exit", &OnRealmClicked);
    AddCallback("on_back_to_site_clicked", &OnBackToHomeSiteClicked);
    // The lambda is needed because a pointer to `GoToMainLayer` would lose the default argument
    // for its completion.
    AddCallback("on_home_clicked", [] { UIHomeService::GoToMainLayer(); });
    AddCallback("on_roomy_clicked", [] { UIHomeService::GoToRazezeLayer(); });
    AddCallback("on_chat_clicked", [this] { ViewManager::Instance().PresentView(chatView); });
    AddCallback("on_timer_menu_clicked", [this] { ViewManager::Instance().PresentView(timerMenuView); });
    AddCallback("on_warning", [this] { ViewManager::Instance().PresentView(attackWarningView); });
}

void BottomHudPopulator::StartRuntimePopulating() {
    using Self = BottomHudPopulator;
    ConnectivityStore& connectivity = ConnectivityStore::Instance();
    RealmStore& realm = RealmStore::Instance();
    TimerStore& timers = TimerStore::Instance();

    // The handlers take no arguments and read the stores themselves, so several observables can
    // share one handler.
    CallNowAndOnChange(&Self::OnConnectivityUpdate, connectivity.internet, connectivity.subscription,
                       connectivity.failedConnectionAttempts);
    // Without a scene manager, "current_scene" keeps its starting value, `HOME`.
    if (AddressableSceneManager* scenes = AddressableSceneManager::TryInstance())
        CallNowAndOnChange(&Self::OnSceneChanged, scenes->observableLoadingStates);
    // More than the marches is observed, because the handler also looks for rallies of the clan
    // and for attacks on clan mates.
    CallNowAndOnChange(&Self::OnThingsThatCanAffectMarchViewUpdate, realm.marches, realm.activities, realm.userSites,
                       realm.clanSites, GroupStore::Instance().groupInfo);
    CallNowAndOnChange(&Self::OnGroupHelpRequestsUpdate, timers.groupHelpRequests, timers.userHelpRequests);
    CallNowAndOnChange(&Self::OnUnfoldingsUpdate, UnfoldingStore::Instance().userUnfoldings);
    CallNowAndOnChange(&Self::OnHighlightedPromoUpdate, StoreStore::Instance().highlightProductDetails);
}

void BottomHudPopulator::StopRuntimePopulating() {
    // This observation is started by hand in `StartHomeSceneLayerObservation`, so it is also ended
    // by hand.
    homeLayerObservation.Clear();
}

void BottomHudPopulator::AddCallbacks() {
    AddCallback("on_chat_show_clicked", [this] { ShowChat(true); });
    AddCallback("on_chat_hide_clicked", [this] { ShowChat(false); });
}

void BottomHudPopulator::ShowChat(bool isShown) {
    // The state goes to two places: the widget data for the toolbar itself, and `isChatShowing`
    // for code outside it. If the persistent references don't exist, only the toolbar changes.
    SetWidgetData("chat_shown", isShown);
    if (PersistentReferenceSingleton* references = PersistentReferenceSingleton::TryInstance())
        references->isChatShowing.SetVal(isShown);
}

void BottomHudPopulator::OnStoreClicked() {
    // If the store isn't unfolded yet, another view is displayed in its place, and the store stays
    // closed.
    if (!UIUnfoldingService::DisplayViewIfNotUnfolded(UnfoldingStep::STORE))
        ViewManager::Instance().PresentView(storeView);
}

void BottomHudPopulator::OnRealmClicked() {
    if (UIUnfoldingService::DisplayViewIfNotUnfolded(UnfoldingStep::REALM))
        return;
    // There may be no realm scene, and then there is no entered building either. If the realm is
    // already running and no building is entered, a click does nothing.
    const Handle<IRealmScene> realm = IRealmScene::current;
    const Ref<MultiSite> enteredBuilding = realm ? realm->ActiveInterior() : nullptr;
    // From inside a building, the button leads back to the building's place in the city.
    if (enteredBuilding)
        realm->GoToRealmLocation(enteredBuilding->xyCoordinate, /*onDidMove=*/{});
    else if (!Scenes::IsRealmSceneRunning())
        Scenes::Instance().TransitionToRealm();
}

void BottomHudPopulator::OnBackToHomeSiteClicked() {
    // The button has no effect if the store has no city for the player, or if no realm scene
    // exists.
    const Ref<Site> city = RealmStore::Instance().UserCitySite();
    if (city && IRealmScene::current)
        IRealmScene::current->GoToRealmLocation({city->x, city->y}, /*onDidMove=*/{});
}

void BottomHudPopulator::OnConnectivityUpdate() {
    // The text and the flag come from the same message, so they can't contradict each other.
    const std::string message = ConnectivityMessage();
    SetWidgetData("internet_state", message);
    SetWidgetData("is_connection_poor", !message.empty());
}

void BottomHudPopulator::OnSceneChanged() {
    // Without this, a late change of the home's layer could overwrite the value that belongs to
    // the next scene.
    if (!Scenes::IsHomeSceneRunning())
        homeLayerObservation.Clear();
    // If none of the listed scenes is active, the optional is empty and neither branch runs. The
    // toolbar then keeps its last state.
    const std::optional<std::string> scene = Scenes::GetActiveScene(toolBarSceneNames);
    // At home, "current_scene" also depends on which layer of the home is shown, such as the bedrooms.
    if (scene == Scenes::HomeSceneItemName)
        StartHomeSceneLayerObservation();
    else if (scene)
        SetWidgetData("current_scene",
                      scene == Scenes::RealmSceneItemName ? ToolBarItem::REALM : ToolBarItem::MULTISITE);
}

void BottomHudPopulator::StartHomeSceneLayerObservation() {
    // `OnSceneChanged` can lead here repeatedly while the player stays at home. Clearing first
    // prevents the handler from being registered twice.
    homeLayerObservation.Clear();
    if (HomeSceneLayerManager* layers = HomeSceneLayerManager::TryInstance()) {
        homeLayerObservation.Observe(layers->currentLayerObservable,
                                     {this, &BottomHudPopulator::OnHomeSceneLayerChanged});
        // Takes over the layer that is shown now, without waiting for the next change.
        OnHomeSceneLayerChanged();
    }
}

void BottomHudPopulator::OnHomeSceneLayerChanged() {
    // Only the `Razeze` layer counts as the bedrooms. For any other type, the toolbar shows the
    // home state.
    const bool showsBedrooms = HomeSceneLayerManager::Instance().GetCurrentLayerType() == LayerType::Razeze;
    SetWidgetData("current_scene", showsBedrooms ? ToolBarItem::ROOMY : ToolBarItem::HOME);
}

// Refreshes the portraits of the marches and the warning of an attack.
void BottomHudPopulator::OnThingsThatCanAffectMarchViewUpdate() {
    const RealmService::Marches marches = MarchesThatConcernPlayer();
    const int count = static_cast<int>(marches.size());
    // The view hides the other portraits, because it compares their index with "march_count".
    const int portraitCount = std::min(count, MAX_MARCH_DISPLAY_COUNT);
    // Portraits beyond `portraitCount` aren't reset, and may still hold the picture of an earlier
    // march.
    for (int i = 0; i < portraitCount; ++i)
        marchItems[i].As<DictionaryRef>()["roomy_thumbnail_img"] = marches[i]->PrimaryHeroTierAvatarAsset();
    SetWidgetData("march_list", marchItems);
    // The count isn't capped. With room for three portraits, for example, five marches refresh
    // three pictures, but this value is 5.
    SetWidgetData("march_count", count);
    SetWidgetData("is_enemy_coming", RealmService::IsAttackArriving());
    // This call may also write to the storage, so it is more than a query.
    SetWidgetData("is_first_time_warning_attack", DetectAndStoreFirstAttack());
}

void BottomHudPopulator::OnGroupHelpRequestsUpdate() {
    // The player's own open requests are enough to enable the button, even if nobody in the group
    // can be helped.
    SetWidgetData("is_help_enabled", !TimerStore::Instance().userHelpRequests.IsEmpty() ||
                                         TimerService::GetHelpableGroupHelpRequestCount() > 0);
}

void BottomHudPopulator::OnUnfoldingsUpdate() {
    // These flags only inform the view. The handlers for the store and the realm check their step
    // again on a click.
    SetWidgetData("can_view_realm", UnfoldingService::IsUnfolded(UnfoldingStep::REALM));
    SetWidgetData("can_view_store", UnfoldingService::IsUnfolded(UnfoldingStep::STORE));
    SetWidgetData("is_timer_menu_enabled", UnfoldingService::IsUnfolded(UnfoldingStep::TIMER_MENU));
}

void BottomHudPopulator::OnHighlightedPromoUpdate() {
    // Until the promotions have been received, the last count remains, which is 0 at the start.
    if (StoreService::IAPPromotionsReceived())
        SetWidgetData("highlight_promo_count", StoreStore::Instance().highlightProductDetails.Count());
}

// Changes after the initialization go through here, so that none of them misses `SetDirty`. The
// old value isn't compared, so writing an equal one marks the widget as dirty too.
void BottomHudPopulator::SetWidgetData(std::string_view key, Value value) {
    widgetData[key] = std::move(value);
    SetDirty();
}

void BottomHudPopulator::Describe(Fields<BottomHudPopulator>& fields) {
    using Self = BottomHudPopulator;
    // The strings are the names that data uses, and they can differ from the members, as
    // "menuView" does from `mainMenuView`. A member can be renamed freely, but a changed string no
    // longer matches existing data.
    fields.Inherit<ViewWidgetPopulator>()
        .Add("storeView", &Self::storeView)
        .Add("chatView", &Self::chatView)
        .Add("attackWarningView", &Self::attackWarningView)
        .Add("timerMenuView", &Self::timerMenuView)
        .Add("marchOverlayView", &Self::marchOverlayView)
        .Add("menuView", &Self::mainMenuView)
        .Add("timerHelpView", &Self::timerHelpView);
}

// The constant is constructed during static initialization. Its lambda adds the type to the
// registry it is given, so no other function here has to mention it.
const Registration bottomHudPopulator([](TypeRegistry& types) { types.Add<BottomHudPopulator>(); });

} // namespace Pellory
