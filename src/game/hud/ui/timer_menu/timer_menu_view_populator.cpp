/*
 * Keeps a list of timer lines in step with the helpers that watch the timers. Starting creates the
 * helpers and gives each one `OnCellUpdate` as its callback, through which a helper reports a cell
 * for an id, or an empty value when the line has to go. Reports are stored by timer type and id,
 * and the visible list is then rebuilt from that store in the order of the helpers. Taps go the
 * other way: a handler finds the helper by the tapped timer, or by the timer type for a refresh,
 * and passes the call on.
 */
#include "engine/data/type_registry.h"
#include "engine/frame/frame_time.h"
#include "game/common/timers/abstract_timer_tracker.h"
#include "game/common/ui/timers/timer_widget_populator.h"
#include "game/common/ui/view_widget_populator.h"
#include "game/hud/ui/timer_menu/base_timer_menu_cell_population_helper.h"
#include "game/hud/ui/timer_menu/duration_quest_cell_population_helper.h"
#include "game/hud/ui/timer_menu/hero_cell_population_helper.h"
#include "game/hud/ui/timer_menu/slot_cell_population_helpers.h"
#include "game/store/model/video/rewarded_video_service.h"
#include "game/store/ui/ui_rewarded_video_service.h"
#include "runtime/fields.h"

#include <map>

namespace Pellory {
namespace {

/// The menu of constructions, research, healing and errands. A helper fills each line and handles its buttons.
class TimerMenuViewPopulator final : public ViewWidgetPopulator {
public:
    static void Describe(Fields<TimerMenuViewPopulator>& fields);

private:
    using Helper = BaseTimerMenuCellPopulationHelper;
    using Tracker = Ref<AbstractTimerTracker>;

    void RuntimeInitialize() override;
    void StartRuntimePopulating() override;
    void StopRuntimePopulating() override;
    void DropReferences() override;

    /// Creates the helpers that fill the lines of the menu, in the order of the lines. Helpers with the same timer type
    /// must be next to each other.
    std::vector<Ref<Helper>> CreateHelpers() const;
    void OnCellUpdate(TimerType timerType, int64_t id, const std::optional<TimerMenuCell>& cell);
    void PopulateCell(const DictionaryRef& data, TimerType timerType, const TimerMenuCell& cell) const;
    void RefreshTimerCellDataList();

    /// Returns the helper that fills the line with this timer, or null.
    Ref<Helper> FindHelper(const AbstractTimerTracker& tracker) const;
    void OnCompleteClicked(const Tracker& tracker);
    void OnRequestHelpClicked(const Tracker& tracker);
    void OnSpeedupWithRewardedVideo(const Tracker& tracker, const Handle<SceneNode>& anchor);
    void OnRefreshWithRewardedVideo(TimerType timerType);

    Ref<RewardedVideoDisplaySetting> rewardedVideoDisplaySetting;
    // `CreateHelpers` hands each of these to the helpers of its own group, so all three
    // construction slots get the first one.
    Helper::CellProperties constructionTimerMenuCellProperties;
    Helper::CellProperties researchTimerMenuCellProperties;
    Helper::CellProperties cityDurationQuestTimerMenuCellProperties;
    Helper::CellProperties clanDurationQuestTimerMenuCellProperties;
    Helper::CellProperties heroHealTimerMenuCellProperties;

    // Goes into `widgetData` once per start. Later refreshes must therefore empty and refill this
    // list instead of assigning a new one.
    ListRef timerCellDataList;
    // The stored lines, by timer type and then by id. The inner map is sorted, so lines of one
    // type appear by ascending id: ids 7 and 3 show as 3, 7, whichever was reported first.
    Dictionary<TimerType, std::map<int64_t, DictionaryRef>> timerTypeToCellData;
    std::vector<Ref<Helper>> timerMenuCellPopulationHelpers;
    /// The time when the menu last began to appear.
    float initialCrossFadingStartTime = 0;
};

} // namespace

void TimerMenuViewPopulator::RuntimeInitialize() {
    using Self = TimerMenuViewPopulator;
    AddCallback("on_complete_clicked", &Self::OnCompleteClicked);
    AddCallback("on_request_help_clicked", &Self::OnRequestHelpClicked);
    AddCallback("on_speedup_with_rewarded_video", &Self::OnSpeedupWithRewardedVideo);
    AddCallback("on_refresh_with_rewarded_video", &Self::OnRefreshWithRewardedVideo);
}

void TimerMenuViewPopulator::StartRuntimePopulating() {
    initialCrossFadingStartTime = static_cast<float>(Time::GameTime());
    widgetData["timer_cell_list"] = timerCellDataList;
    timerMenuCellPopulationHelpers = CreateHelpers();
    // The member already holds all helpers before the first one starts. If a helper reports a cell
    // from within `StartObserving`, the refresh that follows can walk the full order of lines.
    for (const Ref<Helper>& helper : timerMenuCellPopulationHelpers)
        helper->StartObserving({this, &TimerMenuViewPopulator::OnCellUpdate});
}

void TimerMenuViewPopulator::StopRuntimePopulating() {
    for (const Ref<Helper>& helper : timerMenuCellPopulationHelpers)
        helper->StopObserving();
}

// `StopRuntimePopulating` has to run before this. Once the vector is empty, it finds no helpers to
// stop.
void TimerMenuViewPopulator::DropReferences() {
    ViewWidgetPopulator::DropReferences();
    timerMenuCellPopulationHelpers.clear();
}

auto TimerMenuViewPopulator::CreateHelpers() const -> std::vector<Ref<Helper>> {
    std::vector<Ref<Helper>> helpers;
    for (const int slotNumber : {1, 2, 3})
        helpers.push_back(
            New<ConstructionTimerMenuCellPopulationHelper>(slotNumber, constructionTimerMenuCellProperties));
    for (const int slotNumber : {1, 2, 3})
        helpers.push_back(New<ResearchTimerMenuCellPopulationHelper>(slotNumber, researchTimerMenuCellProperties));
    helpers.push_back(New<HeroTimerMenuCellPopulationHelper>(heroHealTimerMenuCellProperties));
    helpers.push_back(New<DurationQuestTimerMenuCellPopulationHelper>(QuestType::CITY_DURATION_QUEST,
                                                                      cityDurationQuestTimerMenuCellProperties));
    helpers.push_back(New<DurationQuestTimerMenuCellPopulationHelper>(QuestType::CLAN_DURATION_QUEST,
                                                                      clanDurationQuestTimerMenuCellProperties));
    return helpers;
}

void TimerMenuViewPopulator::OnCellUpdate(TimerType timerType, int64_t id, const std::optional<TimerMenuCell>& cell) {
    auto& cellDataById = timerTypeToCellData[timerType];
    if (cell) {
        // Creates the entry at the first report of an id and overwrites it at later ones.
        // `PopulateCell` sets all its keys every time, even for a cell without a timer. A key set
        // only under a condition would keep its value from the previous report.
        PopulateCell(cellDataById[id], timerType, *cell);
    } else {
        // `erase` returns the number of removed entries, 0 or 1 here. An empty report for an id
        // that has no line returns early, which saves a rebuild of the list.
        const bool wasShown = cellDataById.erase(id) > 0;
        if (!wasShown)
            return;
    }
    RefreshTimerCellDataList();
}

void TimerMenuViewPopulator::PopulateCell(const DictionaryRef& data, TimerType timerType,
                                          const TimerMenuCell& cell) const {
    data["cell_identifier"] = "timer_menu_row";
    data["icon_address"] = cell.iconAddress;
    data["icon_click_params"] = cell.iconClickParams;
    data["icon_count_badge_count"] = cell.iconBadgeCount;
    data["title_text"] = cell.title;
    data["description_text"] = cell.description;
    // The view doesn't read this. A `CrossFadingTextsWidget` in each line could, so that all lines change together.
    data["initial_cross_fading_start_time"] = initialCrossFadingStartTime;
    // A line without a timer counts as actionable, too.
    data["is_timer_actionable"] = !cell.timerTracker || cell.timerTracker->IsActionable();
    data["is_timer_available"] = cell.timerTracker != nullptr;
    // A cell can ask for buttons without having a timer. They stay hidden then, because their
    // handlers need a tracker.
    data["has_timer_buttons"] = cell.timerTracker && cell.hasTimerButtons;
    data["timer"] = TimerWidgetPopulator::PopulateWidgetData(cell.timerTracker);
    data["is_slot_active"] = cell.isSlotActive;
    data["is_slot_purchasable"] = cell.isSlotPurchasable;
    data["slot_timer"] = TimerWidgetPopulator::PopulateWidgetData(cell.slotExpiryTimer);
    data["slot_has_timer"] = cell.slotExpiryTimer != nullptr;
    data["is_slot_refreshable"] = cell.canRefreshErrands;
    // Asked only when a cell is reported, so a line keeps the old answer until its helper reports
    // it again.
    data["can_skip_ads"] = RewardedVideoService::SkipAdsAllowed();
    // A list with one element, matching the single parameter of `OnRefreshWithRewardedVideo`.
    data["timer_type_as_params"] = ListRef{timerType};
}

void TimerMenuViewPopulator::RefreshTimerCellDataList() {
    timerCellDataList.Clear();
    // Empty at first, so the first helper never counts as a repetition, whatever its type is.
    std::optional<TimerType> previousType;
    for (const Ref<Helper>& helper : timerMenuCellPopulationHelpers) {
        const TimerType timerType = helper->GetTimerType();
        // Helpers with the same type are next to each other. The lines of all were already added for the first one.
        if (timerType == previousType)
            continue;
        // Only the type directly before is remembered. With helpers of types A, A, B the lines of
        // A are added once, but with A, B, A they would be added twice.
        previousType = timerType;
        for (const auto& [id, data] : timerTypeToCellData[timerType]) {
            // Resets the mark that an earlier refresh may have left on a stored line that is no
            // longer the last.
            data["is_last_cell"] = false;
            timerCellDataList.Add(data);
        }
    }
    // With no lines, the index below would be -1.
    if (!timerCellDataList.IsEmpty())
        timerCellDataList[timerCellDataList.Count() - 1].As<DictionaryRef>()["is_last_cell"] = true;
    SetDirty();
}

// Compares the type as well as the id, because ids are only kept apart within a type: the store
// can hold id 1 under two types. The search asks the helpers for their current tracker ids, not
// the stored cells.
auto TimerMenuViewPopulator::FindHelper(const AbstractTimerTracker& tracker) const -> Ref<Helper> {
    for (const Ref<Helper>& helper : timerMenuCellPopulationHelpers) {
        if (helper->GetTimerType() == tracker.GetTimerType() && helper->TrackerId() == tracker.Id())
            return helper;
    }
    return nullptr;
}

// The tracker must not be null, here and in the next two handlers, because it is dereferenced for
// the search. A tap on a timer that no helper holds any more does nothing.
void TimerMenuViewPopulator::OnCompleteClicked(const Tracker& tracker) {
    if (const Ref<Helper> helper = FindHelper(*tracker))
        helper->OnCompleteClicked(static_cast<int>(tracker->Id()));
}

void TimerMenuViewPopulator::OnRequestHelpClicked(const Tracker& tracker) {
    if (const Ref<Helper> helper = FindHelper(*tracker))
        helper->OnRequestHelpClicked(static_cast<int>(tracker->Id()));
}

void TimerMenuViewPopulator::OnSpeedupWithRewardedVideo(const Tracker& tracker, const Handle<SceneNode>& anchor) {
    if (const Ref<Helper> helper = FindHelper(*tracker))
        helper->OnSpeedupWithRewardedVideo(rewardedVideoDisplaySetting, *GetViewController(), anchor);
}

// Works by type because a line can offer a refresh without having a timer. Only the first helper
// of the type gets the call, even if several share it.
void TimerMenuViewPopulator::OnRefreshWithRewardedVideo(TimerType timerType) {
    for (const Ref<Helper>& helper : timerMenuCellPopulationHelpers) {
        if (helper->GetTimerType() == timerType)
            return helper->OnRefreshWithRewardedVideo();
    }
}

void TimerMenuViewPopulator::Describe(Fields<TimerMenuViewPopulator>& fields) {
    using Self = TimerMenuViewPopulator;
    // Some names differ from their members: "cityErrand" and "groupErrand" fill the properties of
    // the city and clan duration quests.
    fields.Inherit<ViewWidgetPopulator>()
        .Add("rewardedVideoDisplaySetting", &Self::rewardedVideoDisplaySetting)
        .Add("construction", &Self::constructionTimerMenuCellProperties)
        .Add("research", &Self::researchTimerMenuCellProperties)
        .Add("cityErrand", &Self::cityDurationQuestTimerMenuCellProperties)
        .Add("groupErrand", &Self::clanDurationQuestTimerMenuCellProperties)
        .Add("healing", &Self::heroHealTimerMenuCellProperties);
}

const Registration timerMenuViewPopulator([](TypeRegistry& types) { types.Add<TimerMenuViewPopulator>(); });

} // namespace Pellory
