/*
 * Builds a tab for solo marches and one for rallies, each with a subtab for the player's side and
 * one for the enemies. The tab objects are made once and kept; each change in the watched stores
 * replaces their rows, badges and focus flags. The player's own list also shows the extra march
 * slot, whose expiry is observed separately and refreshes just that list. Cancelling and recalling
 * only send requests, and the rows follow when the stores change.
 */
#include "game/realm/ui/march/march_overlay_populator.h"

#include "engine/data/type_registry.h"
#include "game/common/timers/abstract_timer_tracker.h"
#include "game/common/timers/timer_observations.h"
#include "game/common/toasts/pellory_toast_manager.h"
#include "game/common/ui/timers/timer_widget_populator.h"
#include "game/common/ui/view_presentor_utility.h"
#include "game/core/audio/audio_controller.h"
#include "game/groups/model/group_store.h"
#include "game/realm/model/calls/world_service.h"
#include "game/realm/model/marches/march_extension.h"
#include "game/realm/model/marches/march_utility.h"
#include "game/realm/model/realm_attribute_utils.h"
#include "game/realm/model/realm_store.h"
#include "game/realm/ui/march/insufficient_march_slot_populator.h"
#include "game/realm/ui/rally/rally_detail_view_populator.h"
#include "game/realm/ui/site_config.h"
#include "game/research/model/requirement_store.h"
#include "game/research/model/requirement_user_data_utils.h"
#include "runtime/fields.h"
#include "runtime/numeric.h"
#include "ui/views/view_manager.h"

// This file fills the tabs and the march slots, and has the callbacks of the buttons. march_overlay_rows.cpp builds the
// data of the cells.

namespace Pellory {
namespace {

// The returned function keeps the pointer and not a copy of the text. The text must outlive the
// request, as the string literals in this file do.
WorldService::Success PlaySound(const char* event) {
    return [event](const Value&) { AudioController::Play(event); };
}

// The message comes with the failed request. Only the type of toast is fixed in advance.
WorldService::Failure ShowToast(ToastType type) {
    return [type](const Value&, const std::string& message) {
        PelloryToastManager::Instance().ShowToastToPlayer(type, message);
    };
}

} // namespace

void MarchOverlayPopulator::RuntimeInitialize() {
    using Self = MarchOverlayPopulator;
    TabMetricsViewPopulator::RuntimeInitialize();
    AddCallback("locate_march", &Self::OnLocateMarch);
    AddCallback("cancel_march", &Self::OnCancelMarch);
    AddCallback("recall_march", &Self::OnRecallMarch);
    AddCallback("on_rally_detail_button", [this](const Ref<March>& march) {
        ViewPresentorUtility::PresentViewInFront(rallyDetailViewLayerPair, RallyDetailViewPopulator::BuildArgs(march));
    });
    // The widget data always contains false for `isRaid`.
    AddCallback("on_get_more_march_slots", [this](bool isRaid) {
        // The button for the list of marches is hidden there, because this view is that list.
        ViewPresentorUtility::PresentViewInFront(
            insufficientMarchSlotViewLayerPair,
            InsufficientMarchSlotPopulator::BuildArgs(isRaid, /*hideViewMarchesButton=*/true));
    });
}

void MarchOverlayPopulator::StartRuntimePopulating() {
    RealmStore& store = RealmStore::Instance();
    // PopulateTabs runs once immediately and again after a change in any of these stores. It must
    // therefore cope with tabs that already exist.
    CallNowAndOnChange(&MarchOverlayPopulator::PopulateTabs, store.marches, store.activities, store.userSites,
                       store.clanSites, store.userMarchRewards, GroupStore::Instance().groupInfo,
                       RequirementStore::Instance().userRequirements);
}

void MarchOverlayPopulator::StopRuntimePopulating() {
    extraSlotExpiryObservation.Clear();
    // Must be reset together with the observation. ObserveExtraSlotExpiry returns early for a
    // timer it already knows, so after a restart with the same timer nothing would be observed.
    extraSlotExpiryTimer = nullptr;
    AcknowledgeBadges();
}

void MarchOverlayPopulator::AcknowledgeBadges() {
    for (const Ref<March>& march : RealmService::GetMyMarches()) {
        // Idle marches are also the ones that give the player's own subtab its focus. They are
        // acknowledged when the view stops, so they can still draw attention while it is open.
        if (MarchExtension::IsIdling(*march))
            RealmService::AcknowledgeMarchForBadge(march);
    }
}

void MarchOverlayPopulator::PopulateTabs() {
    using Self = MarchOverlayPopulator;
    // The subtabs have to be filled before their parent tab, because PopulateTab reads their badge
    // counts and focus flags.
    const TabRef myMarchesSubTab = PopulateMySoloMarches();
    // An attacker on the way back stays in the list and in the badge, but only an outbound one
    // makes the subtab ask for focus.
    const TabRef attackersSubTab = PopulateSubTab(
        incomingSoloMarchTabTitle, INCOMING_SOLO_MARCH_LIST_KEY, tabPageWidgetRazezeIncomingPrefab,
        RealmService::GetSoloAttackers(), &Self::GetEnemySoloMarchWidgetData, /*needsAttention=*/&March::IsOutbound);
    PopulateTab(soloMarchTab, soloMarchTabTitle, tabWidgetPrefabSolo, tabPageWidgetRazezePrefab, myMarchesSubTab,
                attackersSubTab);

    // Here a rally asks for attention if it can be joined, while an enemy rally does so if it is
    // outbound.
    const TabRef ourRalliesSubTab =
        PopulateSubTab(ourRallyMarchTabTitle, CLAN_RALLY_MARCH_LIST_KEY, tabPageWidgetRallyMarchingPrefab,
                       RealmService::GetClanRallyMarches(), &Self::GetOurRallyMarchWidgetData,
                       /*needsAttention=*/&MarchExtension::IsAvailableToJoin);
    const TabRef enemyRalliesSubTab =
        PopulateSubTab(enemyRallyMarchTabTitle, ENEMY_RALLY_MARCH_LIST_KEY, tabPageWidgetRallyIncomingPrefab,
                       RealmService::GetEnemyRallyMarches(), &Self::GetEnemyRallyMarchWidgetData,
                       /*needsAttention=*/&March::IsOutbound);
    PopulateTab(rallyMarchTab, rallyMarchTabTitle, tabWidgetPrefabRally, tabPageWidgetRallyPrefab, ourRalliesSubTab,
                enemyRalliesSubTab);

    // True only until the list has been stored. Later refreshes reach the view through the same
    // tab data, and the start index isn't written again, so an update can't pull the player to
    // another tab.
    if (!widgetData.Contains("tabs")) {
        widgetData["tabs"] = ListRef{soloMarchTab->GetWidgetData(), rallyMarchTab->GetWidgetData()};
        // Opens the tab with the rallies first if a rally needs the player's attention.
        if (ourRalliesSubTab->TabShouldFocus() || enemyRalliesSubTab->TabShouldFocus())
            widgetData["start_tab_index"] = 1;
    }
    UpdateTabData(widgetData.At("tabs").As<ListRef>()); // For the names of the tabs in the metrics.
}

void MarchOverlayPopulator::PopulateTab(TabRef& tab, const LocalizedString& title, const std::string& tabAddress,
                                        const std::string& pageAddress, const TabRef& ourSubTab,
                                        const TabRef& enemySubTab) {
    // `tab` refers to the member, so the new object is kept for the next pass. Its contents hold
    // the subtabs' own widget data, which is why new rows don't require a new tab.
    if (!tab) {
        const DictionaryRef contents{{"tabs", ListRef{ourSubTab->GetWidgetData(), enemySubTab->GetWidgetData()}}};
        // Opens the enemies' subtab first if it needs the player's attention.
        if (enemySubTab->TabShouldFocus())
            contents["start_tab_index"] = 1;
        tab = New<MarchTabWidgetDataHelper>(
            title, TabOptions{.pageAddress = pageAddress, .tabAddress = tabAddress, .contents = contents});
    }
    // Updated on every pass, also for an existing tab. With two marches of the player's own and
    // three attackers, the solo tab shows 5.
    tab->SetTabBadgeCount(ourSubTab->TabBadgeCount() + enemySubTab->TabBadgeCount());
}

MarchOverlayPopulator::TabRef
MarchOverlayPopulator::PopulateSubTab(const LocalizedString& tabTitle, const char* marchListKey,
                                      const std::string& tabPagePrefabAddress, const Marches& marches,
                                      GetMarchWidgetData getMarchWidgetData, const MarchPredicate& needsAttention) {
    // A reference into the map, so that assigning a new subtab below also stores it. Each subtab
    // needs its own list key, or two of them would share one object and overwrite each other's
    // rows.
    TabRef& subTab = subTabsByListKey[marchListKey];
    if (!subTab)
        subTab = New<MarchTabWidgetDataHelper>(tabTitle, TabOptions{.pageAddress = tabPagePrefabAddress,
                                                                    .tabAddress = tabWidgetSubPrefab,
                                                                    .listKey = marchListKey,
                                                                    .badgeKey = "tab_display_number"});
    // Without this, each refresh would add all rows again. The rows are then added in the order of
    // `marches`, one for each, and PopulateExtraSlot relies on that to find a row by its index.
    subTab->ClearContentList();
    for (const Ref<March>& march : marches)
        subTab->AddContentListItem((this->*getMarchWidgetData)(march));
    // This can decide which tab or subtab opens first.
    subTab->SetTabShouldFocus(std::ranges::any_of(marches, needsAttention));
    // Counts every march in the list. With four attackers of whom one is outbound, the badge is 4
    // and the focus flag is set.
    subTab->SetTabBadgeCount(static_cast<int>(marches.size()));
    return subTab;
}

MarchOverlayPopulator::TabRef MarchOverlayPopulator::PopulateMySoloMarches() {
    // Fetched once and used for both the rows and the slot logic, so that the indices and counts
    // agree.
    const Marches marches = RealmService::GetMyMarches();
    const TabRef tab = PopulateSubTab(mySoloMarchTabTitle, MY_SOLO_MARCH_LIST_KEY, tabPageWidgetRazezeMarchingPrefab,
                                      marches, &MarchOverlayPopulator::GetMySoloMarchWidgetData,
                                      /*needsAttention=*/
                                      [](const Ref<March>& march) { return MarchExtension::IsIdling(*march); });
    // The attribute isn't an integer, so it is rounded before it is shown and compared with the
    // number of marches.
    const int slots = RoundToInt(RealmAttributeUtils::GetMaxMarchSlotsCount());
    tab->GetWidgetData()["tab_display_max_number"] = slots;
    // When the extra slot expires, the march that uses it stays out.
    const bool isExpiredSlotInUse = std::ssize(marches) > slots;
    // An extra slot gets its own display, also if it has expired but is still in use, as with
    // three marches and two slots. Otherwise a "get_more" row is added if research or products can
    // provide a slot. If neither holds, the list has only marches.
    if (RealmAttributeUtils::IsExtraMarchSlotUnlocked() || isExpiredSlotInUse)
        PopulateExtraSlot(*tab, marches, slots);
    else if (RealmAttributeUtils::AreMarchSlotsResearchable() ||
             RealmAttributeUtils::AreExtraMarchSlotProductsAvailable())
        tab->AddContentListItem(DictionaryRef{{"cell_identifier", "get_more"},
                                              {"march_count", marches.size()},
                                              {"march_slot_count", slots},
                                              {"get_more_march_slots_params", ListRef{/*isRaid=*/false}}});
    return tab;
}

void MarchOverlayPopulator::PopulateExtraSlot(MarchTabWidgetDataHelper& tab, const Marches& marches, int slots) {
    const bool isSubscribed = RealmAttributeUtils::IsUserSubscribedToExtraMarchSlot();
    // Null for subscribers. For others, it is null after the slot has expired, but a march can still use the slot.
    const Ref<AbstractTimerTracker> expiryTimer =
        isSubscribed ? nullptr
                     : RequirementUserDataUtils::GetAttributeGroupRequirementExpiryTimerTracker(
                           PelloryAttributeGroups::EXTRA_CONCURRENT_MARCH_SLOTS);
    // Called with null too. This ends the observation of an earlier timer, for example after the
    // player has subscribed.
    ObserveExtraSlotExpiry(expiryTimer);
    // The tracker can still exist after its time is up. The slot then shows as expired, just as
    // when the tracker is gone.
    const bool hasTimerEnded = expiryTimer && expiryTimer->IsReadyToComplete();
    const bool isAnySlotFree = std::ssize(marches) < slots;
    // Adds one empty cell, however many slots are free: with one march and three slots there is
    // still a single one. No march row gets the timer in this case.
    if (isAnySlotFree) {
        const DictionaryRef emptySlot{{"cell_identifier", "empty_slot"}};
        PopulateSlotTimer(emptySlot, /*showsTimer=*/expiryTimer != nullptr, hasTimerEnded, expiryTimer);
        return tab.AddContentListItem(emptySlot);
    }
    // Possible only with no slots at all, since an empty list would otherwise have left a slot
    // free. Taking the element before the end of an empty list would be invalid.
    if (marches.empty())
        return;
    // Puts the slot's timer into the cell of a returning march, because this march will give up its slot at home. If no
    // march is returning, uses the last cell.
    const auto firstReturning = std::ranges::find_if(marches, &March::Returning);
    // For marches that are outbound, returning and outbound, this picks index 1. If none of the
    // three is returning, it picks index 2.
    const auto marchWithTimer = firstReturning != marches.end() ? firstReturning : std::prev(marches.end());
    const ListRef rows = tab.GetWidgetData().At("contents").Get(MY_SOLO_MARCH_LIST_KEY).As<ListRef>();
    // The index of the march is also the index of its row, because PopulateSubTab has added just
    // one row for each march and no other cell comes before them.
    const DictionaryRef row = rows.Get(static_cast<int>(marchWithTimer - marches.begin())).As<DictionaryRef>();
    // A null timer has two meanings, so the subscription must be checked as well. Only for a
    // player without one does it mean that the slot is gone.
    const bool hasLostSlot = !isSubscribed && !expiryTimer;
    PopulateSlotTimer(row, /*showsTimer=*/true, /*isExpired=*/hasTimerEnded || hasLostSlot, expiryTimer);
}

void MarchOverlayPopulator::PopulateSlotTimer(const DictionaryRef& cell, bool showsTimer, bool isExpired,
                                              const Ref<AbstractTimerTracker>& timer) {
    // Both the empty cell and a march's row take these three keys, so either kind of cell can show
    // the timer.
    cell["has_slot_timer"] = showsTimer;
    cell["is_slot_timer_expired"] = isExpired;
    cell["slot_timer"] = TimerWidgetPopulator::PopulateWidgetData(timer);
}

void MarchOverlayPopulator::ObserveExtraSlotExpiry(const Ref<AbstractTimerTracker>& timer) {
    // PopulateTabs comes here on every store change. An unchanged timer keeps its observation
    // instead of being subscribed to again.
    if (extraSlotExpiryTimer == timer)
        return;
    extraSlotExpiryTimer = timer;
    // The old timer must stop reporting before a new one is observed. With a null timer, this is
    // all that remains to be done.
    extraSlotExpiryObservation.Clear();
    if (timer)
        TimerObservations::ObserveState(extraSlotExpiryObservation, *timer, {this, [this](TimerState) {
                                                                                 // Rebuilds only the player's own list, since the
                                                                                 // timer affects no other. This leads back to
                                                                                 // ObserveExtraSlotExpiry, which may replace the
                                                                                 // observation if the tracker has changed. SetDirty
                                                                                 // comes last, when the new rows are in place.
                                                                                 PopulateMySoloMarches();
                                                                                 SetDirty();
                                                                             }});
}

void MarchOverlayPopulator::OnLocateMarch(const Ref<March>& march) {
    DismissView();
    // Closes all other views, because they would hide the city.
    ViewManager::Instance().DismissAllNavigableViews();
    // Comes after the views are dismissed, so that the city is visible when the march is shown.
    MarchUtility::GoToMarch(march, siteConfig);
}

void MarchOverlayPopulator::OnCancelMarch(const Ref<March>& march) {
    // Only one of the two handlers fits the outcome: a sound for success, a toast with the message
    // for failure. The row isn't removed here; it changes when the store of marches does.
    WorldService::CancelUserMarch(march->GetMarchType(), march->objectId, PlaySound("stinger.outing.cancel"),
                                  ShowToast(ToastType::MarchCancelError));
}

void MarchOverlayPopulator::OnRecallMarch(const Ref<March>& march) {
    // Works like OnCancelMarch, with its own request, sound and type of toast. Nothing is changed
    // locally before the answer arrives.
    WorldService::RecallUserMarch(march->GetMarchType(), march->objectId, PlaySound("stinger.outing.recall"),
                                  ShowToast(ToastType::MarchRecallError));
}

void MarchOverlayPopulator::DropReferences() {
    TabMetricsViewPopulator::DropReferences();
    // PopulateTab and PopulateSubTab create whatever is null, so a later pass starts with new tabs
    // and takes none of the old rows along.
    soloMarchTab = rallyMarchTab = nullptr;
    subTabsByListKey.Clear();
}

void MarchOverlayPopulator::Describe(Fields<MarchOverlayPopulator>& fields) {
    using Self = MarchOverlayPopulator;
    // The keys are separate from the names of the members, so a member can be renamed without
    // changing its key. Tabs, timer and observation aren't registered, because they are built
    // while the view runs.
    fields.Inherit<TabMetricsViewPopulator>()
        .Add("soloTab", &Self::tabWidgetPrefabSolo)
        .Add("rallyTab", &Self::tabWidgetPrefabRally)
        .Add("subTab", &Self::tabWidgetSubPrefab)
        .Add("soloPage", &Self::tabPageWidgetRazezePrefab)
        .Add("mySoloPage", &Self::tabPageWidgetRazezeMarchingPrefab)
        .Add("incomingSoloPage", &Self::tabPageWidgetRazezeIncomingPrefab)
        .Add("rallyPage", &Self::tabPageWidgetRallyPrefab)
        .Add("ourRallyPage", &Self::tabPageWidgetRallyMarchingPrefab)
        .Add("enemyRallyPage", &Self::tabPageWidgetRallyIncomingPrefab)
        .Add("soloTitle", &Self::soloMarchTabTitle)
        .Add("rallyTitle", &Self::rallyMarchTabTitle)
        .Add("mySoloTitle", &Self::mySoloMarchTabTitle)
        .Add("incomingSoloTitle", &Self::incomingSoloMarchTabTitle)
        .Add("ourRallyTitle", &Self::ourRallyMarchTabTitle)
        .Add("enemyRallyTitle", &Self::enemyRallyMarchTabTitle)
        .Add("loot", &Self::marchLootPopup)
        .Add("rallyDetail", &Self::rallyDetailViewLayerPair)
        .Add("insufficientMarchSlot", &Self::insufficientMarchSlotViewLayerPair)
        .Add("siteConfig", &Self::siteConfig);
}

const Registration marchOverlayPopulator([](TypeRegistry& types) { types.Add<MarchOverlayPopulator>(); });

} // namespace Pellory
