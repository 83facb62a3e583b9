/*
 * Fills a view with two tabs, one for the heroes who defend the player's home and one for shields,
 * and keeps both up to date. `RuntimeInitialize` creates the tab helpers, and
 * `StartRuntimePopulating` then observes the stores, whose changes rebuild the lists. Defenders
 * are the player's own heroes and the marches that reinforce the home. The stats of the
 * reinforcing heroes come from a separate request, so that list is filled once without waiting for
 * them and again when the answer arrives. Shield cells carry the reason why a shield can't be
 * used, and their button hands it back to `OnShieldUse`.
 */
#include "game/realm/ui/security/security_view_populator.h"

#include "engine/data/type_registry.h"
#include "game/common/player_facing_errors.h"
#include "game/common/timers/abstract_timer_tracker.h"
#include "game/common/timers/timer_observations.h"
#include "game/common/timers/timer_tracking_controller.h"
#include "game/common/toasts/pellory_toast_manager.h"
#include "game/common/ui/timers/timer_widget_populator.h"
#include "game/common/ui/widgets/tab_widget_data_helper.h"
#include "game/core/records/other_user.h"
#include "game/core/stores/user_store.h"
#include "game/heroes/model/hero_extension.h"
#include "game/heroes/model/hero_store.h"
#include "game/heroes/model/hero_store_utils.h"
#include "game/heroes/model/user_hero_extension.h"
#include "game/heroes/records/hero.h"
#include "game/heroes/records/hero_tier.h"
#include "game/heroes/records/user_hero.h"
#include "game/home/ui/ui_home_service.h"
#include "game/inventory/model/inventory_service.h"
#include "game/inventory/model/item_store.h"
#include "game/inventory/ui/ui_inventory_service.h"
#include "game/realm/model/calls/world_service.h"
#include "game/realm/model/marches/march_extension.h"
#include "game/realm/model/realm_service.h"
#include "game/realm/model/realm_store.h"
#include "game/realm/ui/march/march_widget_data.h"
#include "game/realm/ui/rally/reinforcer_info_view_populator.h"
#include "runtime/fields.h"
#include "ui/views/view_manager.h"

namespace Pellory {
namespace {

// The timers of the home are looked up by the player's user id, not by the key of the site.
// `OnCityUpdate` allows for a null result.
Ref<AbstractTimerTracker> CityTimer(TimerType type) {
    return TimerTrackingController::Instance().GetTracker(type, UserStore::Instance().UserId());
}

/// Returns the key of the site of the player's home. The key is known even if the store doesn't have the site itself.
std::optional<RealmKey> CityKey() {
    const Ref<UserCity> city = RealmStore::Instance().GetUserCity();
    return city ? std::optional(RealmKey(SiteType::USER_CITY, city->siteObjectId)) : std::nullopt;
}

std::vector<Ref<CounterUnit>> Shields() {
    return InventoryService::GetItemsOfType(CounterUnit::Type::Shield);
}

} // namespace

void SecurityViewPopulator::RuntimeInitialize() {
    using Self = SecurityViewPopulator;
    TabMetricsViewPopulator::RuntimeInitialize();
    AddCallback("on_razeze_info", &Self::OnReinforcerInfo);
    AddCallback("on_show_defending_rooms", &Self::OnShowDefendingRooms);
    AddCallback("on_shield_use", &Self::OnShieldUse);
    AddCallback("on_get_shields", &Self::OnGetShields);

    // The refill functions use both helpers without a null check, so they must exist before
    // `StartRuntimePopulating`, which fills the lists at once.
    defenderTabHelper = New<TabWidgetDataHelper>(defenderTabTitle, TabOptions{.pageAddress = defenderTabPagePrefab,
                                                                              .tabAddress = defenderTabPrefab,
                                                                              .listKey = "defender_list",
                                                                              .countKey = "defender_count"});
    shieldTabHelper = New<TabWidgetDataHelper>(shieldTabTitle, TabOptions{.pageAddress = shieldTabPagePrefab,
                                                                          .tabAddress = shieldTabPrefab,
                                                                          .listKey = "shield_list",
                                                                          .countKey = "shield_count"});
    SetTabs({defenderTabHelper->GetWidgetData(), shieldTabHelper->GetWidgetData()});
}

void SecurityViewPopulator::RuntimeSetup(const ListRef& args) {
    // The callback is optional. Without it, `OnShieldUse` closes the view after a shield has been
    // raised.
    onShieldRaised = args.Get(0).AsOrDefault<Callback<>>();
}

void SecurityViewPopulator::StartRuntimePopulating() {
    using Self = SecurityViewPopulator;
    RealmStore& realm = RealmStore::Instance();
    // Observes only the entry for the player's home, so marches to other places cause no new
    // request. Without a home this step is skipped, and the next one still lists the player's own
    // heroes.
    if (const auto cityKey = CityKey())
        CallNowAndOnChange(&Self::OnReinforcementsUpdate, KeyIn(realm.marchesByDestination, *cityKey));
    CallNowAndOnChange(&Self::RefillDefenderList, HeroStore::Instance().userHeroes);
    CallNowAndOnChange(&Self::RefillShieldList, ItemStore::Instance().userItems);
    CallNowAndOnChange(&Self::OnCityUpdate, realm.userCities);
}

void SecurityViewPopulator::StopRuntimePopulating() {
    timerObservations.Clear();
}

void SecurityViewPopulator::OnCityUpdate() {
    const Ref<AbstractTimerTracker> shieldTimerTracker = CityTimer(TimerType::SHIELD_EXPIRY);
    const Ref<AbstractTimerTracker> shieldPreventionTimerTracker = CityTimer(TimerType::SHIELD_PREVENTION_EXPIRY);
    // Each run observes the timers again, so the previous observations must go first. Otherwise
    // they would pile up, and one change of state would run this function several times.
    timerObservations.Clear();
    for (const Ref<AbstractTimerTracker>& timer : {shieldTimerTracker, shieldPreventionTimerTracker}) {
        // A change in either timer runs the whole function again, because it can affect both the
        // timer widgets and whether a shield can be used.
        if (timer)
            TimerObservations::ObserveState(timerObservations, *timer, {this, [this](TimerState) { OnCityUpdate(); }});
    }
    widgetData["enable_timer"] = shieldTimerTracker && shieldTimerTracker->IsOngoing();
    widgetData["timer"] = TimerWidgetPopulator::PopulateWidgetData(shieldTimerTracker);
    widgetData["is_shield_prevented"] = RealmService::IsShieldPrevented();
    widgetData["shield_prevention_timer"] = TimerWidgetPopulator::PopulateWidgetData(shieldPreventionTimerTracker);
    // The shield cells store whether shields are prevented at the time they are built, so they
    // must be rebuilt here. This call also marks the view as dirty, which covers the widget data
    // set above.
    RefillShieldList();
}

// The next functions fill the list of defenders.

std::vector<Ref<March>> SecurityViewPopulator::GetReinforcements() {
    // Without a home the result is empty, so callers can loop over it without checking for a key
    // themselves.
    const auto cityKey = CityKey();
    return cityKey ? RealmService::GetMarchesToSite(*cityKey, /*types=*/{}, {Intent::DEFENSIVE_REINFORCE})
                   : std::vector<Ref<March>>();
}

void SecurityViewPopulator::OnReinforcementsUpdate() {
    // Drops the stats of the previous answer, so that no cell takes its health from them while a
    // new request is under way.
    otherUsersHeroesShallowStats.Clear();
    std::vector<int> ownerIds;
    for (const Ref<March>& march : GetReinforcements()) {
        // A march without an owner id is left out of the request but still gets a cell in the
        // list.
        if (march->ownerUserId)
            ownerIds.push_back(*march->ownerUserId);
    }
    // After a failure, `RetryLater` usually runs this function again instead of repeating the same call, because the
    // marches may have changed by then.
    if (const auto cityKey = CityKey(); cityKey && !ownerIds.empty()) {
        WorldAPI::GetUserHeroesAtLocation(
            ownerIds, cityKey->objectType, cityKey->objectId, {this, &SecurityViewPopulator::OnHeroesReceived},
            RetryLater({this, &SecurityViewPopulator::OnReinforcementsUpdate}), /*retry=*/false);
    }
    // Shows the marches without waiting for the answer. `OnHeroesReceived` fills the list again
    // once the stats are there.
    RefillDefenderList();
}

void SecurityViewPopulator::OnHeroesReceived(const Ref<OtherUsersHeroesInfo>& answer) {
    // Replaces the stats as a whole instead of merging them. The refill reads the current marches,
    // which may differ from those at the time of the request. If the answer lacks a march's hero,
    // its cell stays without health.
    otherUsersHeroesShallowStats = answer->otherUsersHeroesShallowStats;
    RefillDefenderList();
}

// The result can be null, for example before the stats have arrived. `ReinforcementCell` then
// turns the health display off, while `OnReinforcerInfo` passes the null on to the next view.
Ref<UserHeroShallow> SecurityViewPopulator::HeroOf(const March& march) const {
    return MarchExtension::FindHero(march, otherUsersHeroesShallowStats);
}

void SecurityViewPopulator::RefillDefenderList() {
    // The list is rebuilt from scratch, with the player's own heroes first and the reinforcements
    // after them.
    defenderTabHelper->ClearContentList();
    for (const auto& [type, hero] : HeroStoreUtils::GetHiredHeroes()) {
        // Being set to defend isn't enough: a hero who is away from home is left out until a
        // change to the heroes or marches refills the list.
        if (hero->defending && UserHeroExtension::IsHome(*hero))
            defenderTabHelper->AddContentListItem(DefendingHeroCell(*hero));
    }
    for (const Ref<March>& march : GetReinforcements())
        defenderTabHelper->AddContentListItem(ReinforcementCell(march));
    defenderTabHelper->RefreshContentListCount();
    SetDirty();
}

// Everything here comes from the player's own records, so unlike a reinforcement's cell, this one
// has its health from the start. Without a row for the hero, the avatar address is empty.
DictionaryRef SecurityViewPopulator::DefendingHeroCell(const UserHero& hero) {
    const Ref<Hero> heroRow = UserHeroExtension::GetHero(hero);
    return {{"is_defending_hero", true},
            {"is_march_arrived", false},
            {"razeze_name", UserHeroExtension::GetName(hero)},
            {"razeze_avatar_address", heroRow ? HeroExtension::GetHalfAsset(*heroRow) : ""},
            {"razeze_level", hero.level},
            {"razeze_tier", hero.heroTier},
            {"razeze_hp_progress", UserHeroExtension::GetHealthPercentage(hero)},
            {"razeze_hp", hero.health},
            {"enable_timer", false},
            {"timer", DictionaryRef()},
            {"realm_object_params", nullptr}}; // The view disables the cell, so that it can't be tapped.
}

// Combines three sources that can each be missing: the hero's row for the avatar, the march itself
// for level and tier, and the fetched stats for health. Each value has its own fallback, so a
// march gets a cell even if none of them is known.
DictionaryRef SecurityViewPopulator::ReinforcementCell(const Ref<March>& march) const {
    const Ref<Hero> heroRow = MarchExtension::GetPrimaryHero(*march);
    const Ref<HeroTier> tier = march->PrimaryHeroTier();
    const Ref<RealmComponent> heroOnMarch = MarchExtension::GetPrimaryHeroComponent(*march);
    const Ref<UserHeroShallow> fetchedHero = HeroOf(*march);
    // Stays 0 without fetched stats. The check for a positive maximum further down then avoids
    // both a division by zero and an access through a null hero.
    const int maxHealth = fetchedHero ? fetchedHero->statsMap.Get(AbstractHeroStats::MAX_HEALTH) : 0;
    // The list may later reuse this cell for one of the player's own heroes, whose data lacks keys such as
    // "player_name". The widgets are then updated in the order of the keys here. "is_defending_hero" is the first: it
    // changes to true, and this hides the widgets whose data is missing.
    const DictionaryRef cell{{"is_defending_hero", false}};
    // The row is copied before the other keys are set, so where both have the same key, the value
    // assigned below wins.
    for (const auto& [key, value] : MarchWidgetData::ParticipantRow(march))
        cell[key] = value;
    cell["is_march_arrived"] = march->IsStationing();
    cell["player_name"] = march->ownerUsername;
    cell["razeze_avatar_address"] = heroRow ? HeroExtension::GetHalfAsset(*heroRow) : "";
    cell["razeze_level"] = heroOnMarch ? heroOnMarch->level : std::nullopt;
    cell["razeze_tier"] = tier ? tier->heroTier : 0;
    cell["enable_hp"] = fetchedHero != nullptr;
    // The casts keep the fraction: 150 of 600 health gives 0.25, where an integer division would
    // give 0.
    cell["razeze_hp_progress"] =
        maxHealth > 0 ? static_cast<float>(fetchedHero->health) / static_cast<float>(maxHealth) : 0.0F;
    cell["razeze_hp"] = fetchedHero ? fetchedHero->health : 0;
    return cell;
}

void SecurityViewPopulator::OnReinforcerInfo(const Ref<March>& march) {
    // Looks the hero up at the time of the tap, so the view gets the latest stats, even if they
    // arrived after the first fill of the list.
    if (march)
        ViewManager::Instance().PresentView(reinforcerInfoViewLayerPair,
                                            ReinforcerInfoViewPopulator::BuildArgs(march, HeroOf(*march)));
}

void SecurityViewPopulator::OnShowDefendingRooms() {
    ViewManager::Instance().DismissAllNavigableViews();
    UIHomeService::GoToRazezeLayer();
}

// The next functions fill the list of shields, and handle its buttons.

void SecurityViewPopulator::RefillShieldList() {
    // Runs when the player's items change and from `OnCityUpdate`, since both the owned amount and
    // the shield prevention decide whether a cell's button works.
    shieldTabHelper->ClearContentList();
    for (const Ref<CounterUnit>& shield : Shields())
        shieldTabHelper->AddContentListItem(ShieldCell(*shield));
    shieldTabHelper->RefreshContentListCount();
    SetDirty();
}

DictionaryRef SecurityViewPopulator::ShieldCell(const CounterUnit& shield) const {
    const int64_t owned = InventoryService::GetOwnedCount(shield.id);
    // Each reason why a shield can't be used needs a text. `usesAllStates` logs an error if one is missing.
    ShieldStateHandler state(notShieldableStateErrors, /*usesAllStates=*/true);
    state.SetNotActionableState(NotShieldableState::NOT_ENOUGH_COUNTER_UNITS, owned < 1);
    state.SetNotActionableState(NotShieldableState::SHIELD_PREVENTION_STATUS, RealmService::IsShieldPrevented());
    const bool canUse = !state.GetError();
    // The order matches the parameters of `OnShieldUse`, and despite the name of its key, the list
    // holds the state as well as the id. The state is a snapshot from when the cell was built.
    const ListRef useButtonArguments{shield.id, Value::Box(state)};
    return {{"shield_item_address", shield.assetName},
            {"shield_counter_unit_id", useButtonArguments},
            {"item_name", shield.name},
            {"item_description", shield.description},
            {"item_own_amount", owned},
            {"actionable_use", canUse}};
}

void SecurityViewPopulator::OnShieldUse(int itemId, const ShieldStateHandler& state) {
    // The button of an unusable shield can still call this function. The player then sees the
    // reason as a toast, and no request is sent.
    if (const auto error = state.GetError())
        return PelloryToastManager::Instance().ShowToastToPlayer(ToastType::Generic, error->errorMessage);
    // A caller that has passed a callback decides what happens next, so the view doesn't close
    // itself in that case.
    const auto onSuccess = [this](const Value&) {
        if (onShieldRaised)
            onShieldRaised();
        else
            DismissView();
    };
    WorldService::UseShield(itemId, {this, onSuccess}, GetPlayerFacingFailureCallback());
}

void SecurityViewPopulator::OnGetShields(const ListRef& args) {
    // Offers the shield whose id the tapped cell has passed, or the first shield if there is no id.
    const std::vector<Ref<CounterUnit>> shields = Shields();
    // The check for an empty list is needed even if the cell has passed an id, because the
    // fallback `shields.front()` is evaluated before `AsOr` is called.
    if (!shields.empty())
        UIInventoryService::DisplayViewIfCounterUnitsUnmet({{args.Get(0).AsOr(shields.front()->id), 1}});
}

void SecurityViewPopulator::Describe(Fields<SecurityViewPopulator>& fields) {
    using Self = SecurityViewPopulator;
    // The strings are the names used in the data, and some differ from their members, such as
    // "defenderTab" for `defenderTabPrefab`. A member can be renamed freely, but a changed string
    // no longer matches existing data.
    fields.Inherit<TabMetricsViewPopulator>()
        .Add("reinforcerInfo", &Self::reinforcerInfoViewLayerPair)
        .Add("defenderTabTitle", &Self::defenderTabTitle)
        .Add("defenderTab", &Self::defenderTabPrefab)
        .Add("defenderTabPage", &Self::defenderTabPagePrefab)
        .Add("shieldTabTitle", &Self::shieldTabTitle)
        .Add("shieldTab", &Self::shieldTabPrefab)
        .Add("shieldTabPage", &Self::shieldTabPagePrefab)
        .Add("notShieldableStates", &Self::notShieldableStateErrors);
}

const Registration securityViewPopulator([](TypeRegistry& types) { types.Add<SecurityViewPopulator>(); });

} // namespace Pellory
