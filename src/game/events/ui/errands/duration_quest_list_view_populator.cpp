/*
 * Builds a dialog with two tabs of errands and keeps its widget data up to date.
 * `RuntimeInitialize` creates the tabs and has to run before the tabs are filled, because the fill
 * methods use the helpers made there. When populating starts, `FetchMissingErrands` requests what
 * the store lacks, and `Refill` turns the store's packet into tab contents. The two don't call
 * each other: a change of the packet in the store triggers `Refill`. `Refill` also observes the
 * timers of the errands, which lead back to it through `RefillSoon` until `StopRuntimePopulating`
 * removes the observers.
 */
#include "engine/data/type_registry.h"
#include "foundation/localization/localized_string.h"
#include "game/common/pellory_view_constants.h"
#include "game/common/timers/timer_tracking_controller.h"
#include "game/common/ui/awaited_list.h"
#include "game/common/ui/tab_metrics_view_populator.h"
#include "game/common/ui/timers/timer_widget_populator.h"
#include "game/common/ui/widgets/tab_widget_data_helper.h"
#include "game/events/model/errands/duration_quest_api.h"
#include "game/events/model/errands/duration_quest_store_utils.h"
#include "game/events/model/errands/duration_quest_timers.h"
#include "game/events/model/errands/user_duration_quest_extension.h"
#include "game/events/ui/duration_quest_list_tab.h"
#include "game/events/ui/errands/duration_quest_list_child_populator.h"
#include "game/events/ui/errands/ui_duration_quest_service.h"
#include "game/groups/model/group_service.h"
#include "game/groups/model/group_store.h"
#include "game/store/ui/ui_rewarded_video_service.h"
#include "runtime/fields.h"
#include "ui/views/view_layer_pair.h"

#include <algorithm>

namespace Pellory {
namespace {

/// The dialog with the errands. One tab is for the player's own errands, and one for those of the crew. Without a crew,
/// the second tab offers to join one. The argument is the `DurationQuestListTab` at which the dialog opens.
class DurationQuestListViewPopulator final : public TabMetricsViewPopulator {
public:
    static void Describe(Fields<DurationQuestListViewPopulator>& fields);

protected:
    void RuntimeInitialize() override;
    void RuntimeSetup(const ListRef& args) override;
    void StartRuntimePopulating() override;
    void StopRuntimePopulating() override;

private:
    // Holds what differs between the two tabs, so that the fill methods can serve both without
    // asking which one they got. They take the tab as const, but still write into the dictionary
    // and the helper that it refers to.
    struct Tab {
        QuestType questType;
        TimerType refreshTimer;
        DictionaryRef contents{};
        Ref<TabWidgetDataHelper> helper{};
    };

    void AddTab(Tab& tab, const LocalizedString& title);
    void FetchMissingErrands();
    void Refill();
    void FillQuestTab(const Tab& tab);
    void FillJoinGroupTab(const Tab& tab) const;

    void OnDurationQuestTimerStateChanged(TimerState state, const QuestTimerKey& key);
    Routine RefillSoon();
    void OnRefreshWithRewardedVideo(QuestType questType);

    std::string tabPrefab;
    std::string defaultTabPagePrefab;
    std::string joinGroupTabPagePrefab;
    ViewLayerPair durationQuestRarityInfoViewPair;
    Ref<RewardedVideoDisplaySetting> rewardedVideoDisplaySetting;

    Tab soloTab{QuestType::CITY_DURATION_QUEST, TimerType::QUESTING_CITY_DURATION_QUEST_REFRESH};
    Tab crewTab{QuestType::CLAN_DURATION_QUEST, TimerType::QUESTING_CLAN_DURATION_QUEST_REFRESH};
    AwaitedList listStatus{*this};
    DurationQuestTimerObservers timerTrackerObservers;
};

// Looks up the tracker by timer type and id. The id is 0 for both tabs, so only the type tells
// their timers apart.
DictionaryRef RefreshTimerData(TimerType refreshTimer) {
    constexpr int idOfOnlyTimer = 0;
    return TimerWidgetPopulator::PopulateWidgetData(
        TimerTrackingController::Instance().GetTracker(refreshTimer, idOfOnlyTimer));
}

} // namespace

using Utils = DurationQuestStoreUtils;

void DurationQuestListViewPopulator::Describe(Fields<DurationQuestListViewPopulator>& fields) {
    using Self = DurationQuestListViewPopulator;
    fields.Inherit<TabMetricsViewPopulator>()
        .Add("tabPrefab", &Self::tabPrefab)
        .Add("defaultTabPagePrefab", &Self::defaultTabPagePrefab)
        .Add("joinGroupTabPagePrefab", &Self::joinGroupTabPagePrefab)
        .Add("durationQuestRarityInfoViewPair", &Self::durationQuestRarityInfoViewPair)
        .Add("rewardedVideoDisplaySetting", &Self::rewardedVideoDisplaySetting);
}

void DurationQuestListViewPopulator::RuntimeInitialize() {
    TabMetricsViewPopulator::RuntimeInitialize();
    AddCallback("on_refresh_with_rewarded_video", &DurationQuestListViewPopulator::OnRefreshWithRewardedVideo);
    AddTab(soloTab, "Solo");
    AddTab(crewTab, "Crew");
    // The position in this list is the page index: 0 for solo, 1 for crew. `RuntimeSetup` casts a
    // `DurationQuestListTab` to such an index, so the order here and the values of that enum have
    // to change together.
    widgetData["tabs"] = ListRef{soloTab.helper->GetWidgetData(), crewTab.helper->GetWidgetData()};
    widgetData["rarity_info_params"] = ViewLayerPairExtension::ToViewParams(durationQuestRarityInfoViewPair);
}

// Passes the contents dictionary of the tab to the helper and to `listStatus`, once. The fill
// methods later write into this same dictionary, so assigning a new one to `tab.contents` would
// leave both with the old one.
void DurationQuestListViewPopulator::AddTab(Tab& tab, const LocalizedString& title) {
    tab.helper = New<TabWidgetDataHelper>(
        title, TabOptions{.pageAddress = defaultTabPagePrefab, .tabAddress = tabPrefab, .contents = tab.contents});
    listStatus.Add(tab.contents);
}

void DurationQuestListViewPopulator::RuntimeSetup(const ListRef& args) {
    DurationQuestListTab tab;
    // The argument may be left out. The dialog then opens at the player's own errands.
    ReadArguments(args, Optional(tab, DurationQuestListTab::City));
    widgetData["starting_page_index_override"] = static_cast<int>(tab);
}

void DurationQuestListViewPopulator::StartRuntimePopulating() {
    auto& groupInfo = GroupStore::Instance().groupInfo;
    // The group is observed because a player who joins a crew while the dialog is open needs the
    // crew's errands too. The packet isn't observed here, so an arriving response doesn't start
    // another check for missing errands.
    CallNowAndOnChange(&DurationQuestListViewPopulator::FetchMissingErrands, groupInfo);
    // Depends on the group as well as on the packet, because joining or leaving a crew switches
    // the second tab between the list and the offer to join.
    CallNowAndOnChange(&DurationQuestListViewPopulator::Refill, DurationQuestStore::Instance().durationQuestPacket,
                       groupInfo);
}

void DurationQuestListViewPopulator::StopRuntimePopulating() {
    timerTrackerObservers.CleanupDurationQuestTimerObservers();
}

void DurationQuestListViewPopulator::FetchMissingErrands() {
    const bool isCityMissing = Utils::IsCityQuestDataUnfetched();
    // Without a crew there is nothing to request for the second tab, so its unfetched data doesn't
    // count as missing.
    const bool isClanMissing = Utils::IsClanQuestDataUnfetched() && GroupService::IsInGroup();
    if (!isCityMissing && !isClanMissing)
        return;
    // Starts with the request for both kinds and narrows it if only one is missing. After the
    // return above at least one is missing, so if it isn't the crew's errands, it must be the
    // player's own. With both missing, neither branch applies and one call fetches everything.
    auto requestErrands = &DurationQuestAPI::GetQuests;
    if (!isClanMissing)
        requestErrands = &DurationQuestAPI::GetCityQuests;
    else if (!isCityMissing)
        requestErrands = &DurationQuestAPI::GetClanQuests;
    // A repeat runs this whole method again instead of the same request, so it asks only for what
    // is still missing by then.
    const auto call =
        listStatus.TrackCall(/*repeatAfterFailure=*/{this, &DurationQuestListViewPopulator::FetchMissingErrands});
    requestErrands({this, call.OnSuccess()}, {this, call.OnFailure()}, /*retry=*/true);
}

void DurationQuestListViewPopulator::Refill() {
    const Ref<DurationQuestPacket> packet = DurationQuestStore::Instance().durationQuestPacket.Val();
    // Timers that are already observed don't get a second observer.
    for (const DurationQuestList& quests : {packet->cityQuests, packet->clanQuests}) {
        // Observes both lists whether or not the player is in a crew. The observers stay across
        // refills and are removed together in `StopRuntimePopulating`.
        timerTrackerObservers.ObserveOngoingDurationQuestTimerState(
            quests, {this, &DurationQuestListViewPopulator::OnDurationQuestTimerStateChanged});
    }
    FillQuestTab(soloTab);
    if (GroupService::IsInGroup())
        FillQuestTab(crewTab);
    else
        FillJoinGroupTab(crewTab);
    UpdateTabData(widgetData.At("tabs").AsList()); // For the names of the tabs in the metrics.
}

void DurationQuestListViewPopulator::FillQuestTab(const Tab& tab) {
    const std::vector<Ref<UserDurationQuest>> quests = Utils::GetQuests(tab.questType).Values();
    // The tab may have shown the page for players without a crew.
    tab.helper->SetTabPagePrefabAddress(defaultTabPagePrefab);
    tab.contents["duration_quest_list"] = DurationQuestListChildPopulator::PopulateData(quests);
    tab.contents["duration_quest_count"] = quests.size();
    // If the list is marked as empty, the view shows a placeholder in its place, such as "loading".
    const bool showsPlaceholder = quests.empty() && Utils::IsDataUnfetched(tab.questType);
    // An empty list is marked only while its data is unfetched. If the data has arrived and
    // contains no errands, the list counts as filled and no placeholder appears.
    listStatus.SetIsEmpty(tab.contents, /*isEmpty=*/showsPlaceholder);
    tab.contents["refresh_timer"] = RefreshTimerData(tab.refreshTimer);
    tab.contents["is_refresh_with_rewarded_video_visible"] = Utils::IsRefreshWithRewardedVideoSupported(tab.questType);
    tab.contents["can_refresh_with_rewarded_video"] = Utils::CanRefreshWithRewardedVideo(tab.questType);
    tab.contents["can_skip_ads"] = RewardedVideoService::SkipAdsAllowed();
    // The arguments of "on_refresh_with_rewarded_video". They have to match the parameters of
    // `OnRefreshWithRewardedVideo`, which takes one quest type.
    tab.contents["refresh_with_rewarded_video_params"] = ListRef{tab.questType};

    const auto collectableCount = std::ranges::count_if(
        quests, [](const Ref<UserDurationQuest>& quest) { return UserDurationQuestExtension::CanCollect(*quest); });
    // Errands to collect take precedence, and the two numbers are never added. With 2 to collect
    // and 3 available the badge shows 2; with none to collect it shows 3.
    tab.helper->SetTabBadgeCount(collectableCount > 0 ? static_cast<int>(collectableCount)
                                                      : Utils::GetNumAvailableQuests(tab.questType));
}

void DurationQuestListViewPopulator::FillJoinGroupTab(const Tab& tab) const {
    tab.helper->SetTabPagePrefabAddress(joinGroupTabPagePrefab);
    // The badge shows that there is something to do: the player can join a crew.
    tab.helper->SetTabBadgeCount(1);
    tab.contents["refresh_timer"] = RefreshTimerData(tab.refreshTimer);
    tab.contents["join_group_params"] =
        ViewLayerPairExtension::ToViewParams(PelloryViewConstants::Instance().viewGroupListDialog);
}

// Ignores which errand the timer belongs to, because `Refill` rebuilds both tabs from the store
// anyway. Other states than the finished one change nothing here.
void DurationQuestListViewPopulator::OnDurationQuestTimerStateChanged(TimerState state, const QuestTimerKey&) {
    if (state == TimerState::STATE_FINISHED)
        StartRoutine(RefillSoon());
}

// Fills the tabs again one second later, because a tracker finishes up to a second before its errand can be collected.
Routine DurationQuestListViewPopulator::RefillSoon() {
    co_await Seconds(1);
    Refill();
    // `Refill` doesn't mark the widget data as changed. Here it runs from a routine and not from a
    // store change, so the routine does this itself.
    SetDirty();
}

// The service ignores the click if no refresh by video is available for this quest type or if one
// is already being requested, so nothing needs to be checked here.
void DurationQuestListViewPopulator::OnRefreshWithRewardedVideo(QuestType questType) {
    UIDurationQuestService::RefreshWithRewardedVideo(questType, rewardedVideoDisplaySetting, *GetViewController());
}

// The class is in an unnamed namespace, so other source files can't name it and depend on this
// registration to create it.
const Registration durationQuestListViewPopulator([](TypeRegistry& types) {
    types.Add<DurationQuestListViewPopulator>();
});

} // namespace Pellory
