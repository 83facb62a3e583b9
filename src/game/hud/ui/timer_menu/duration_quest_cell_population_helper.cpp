/*
 * Fills the timer menu's line for one pool of errands, either the crew's or the player's own.
 * `pool` decides the timer type, the sources to watch and the tab that opens. `Populate` tries its
 * cases in order: a player without a crew, a running errand, errands that may be waiting, and
 * finally a refresh through a rewarded video. If none applies, the line is hidden.
 */
#include "game/hud/ui/timer_menu/duration_quest_cell_population_helper.h"

#include "game/common/pellory_view_constants.h"
#include "game/common/records/unfolding.h"
#include "game/common/timers/abstract_timer_tracker.h"
#include "game/common/ui/view_presentor_utility.h"
#include "game/events/model/errands/duration_quest_store_utils.h"
#include "game/events/ui/duration_quest_list_tab.h"
#include "game/groups/model/group_service.h"
#include "game/groups/model/group_store.h"

namespace Pellory {

// Both kinds of line share the default cell id, so only the timer type tells them apart in the
// cell observer.
DurationQuestTimerMenuCellPopulationHelper::DurationQuestTimerMenuCellPopulationHelper(QuestType pool,
                                                                                       CellProperties properties)
    : BaseTimerMenuCellPopulationHelper(pool == QuestType::CLAN_DURATION_QUEST
                                            ? TimerType::QUESTING_CLAN_DURATION_QUEST_ACTIVE
                                            : TimerType::QUESTING_CITY_DURATION_QUEST_ACTIVE,
                                        DEFAULT_TIMER_ID, std::move(properties), UnfoldingStep::DURATION_QUEST),
      pool(pool) {}

void DurationQuestTimerMenuCellPopulationHelper::Observe() {
    Watch(DurationQuestStore::Instance().durationQuestPacket);
    // Joining or leaving a crew changes the result of the first check in `Populate`, so the crew's
    // line must also follow the group.
    if (IsForGroup())
        Watch(GroupStore::Instance().groupInfo);
}

// Returns whether the menu shows this line.
bool DurationQuestTimerMenuCellPopulationHelper::Populate(TimerMenuCell& cell) {
    cell.iconClickParams = GetListViewParams();
    // Comes first, because the store may still contain a running errand of a crew that the player has left.
    if (IsForGroup() && !GroupService::IsInGroup()) {
        cell.description = cellProperties.notInGroupDescription;
        return true;
    }
    if (const Ref<UserDurationQuest> ongoingErrand = DurationQuestStoreUtils::GetOngoingQuest(pool)) {
        // The errand may lack its quest record. The timer then runs with an empty description.
        ShowTimer(cell, ongoingErrand->id, ongoingErrand->quest ? ongoingErrand->quest->title : "");
        return true;
    }
    // Data that hasn't been fetched counts as possible errands. The line then keeps its default
    // texts, instead of offering a refresh or vanishing before the list is known.
    const bool mayHaveErrands =
        DurationQuestStoreUtils::IsDataUnfetched(pool) || !DurationQuestStoreUtils::GetQuests(pool).IsEmpty();
    if (mayHaveErrands)
        return true;
    // Without errands, only shows the line if the player can refresh the list.
    cell.description = cellProperties.refreshDescription;
    // The same flag decides on the button and on the line itself, so the refresh text never
    // appears without its button.
    cell.canRefreshErrands = DurationQuestStoreUtils::CanRefreshWithRewardedVideo(pool);
    return cell.canRefreshErrands;
}

ListRef DurationQuestTimerMenuCellPopulationHelper::GetListViewParams() const {
    return ViewLayerPairExtension::ToViewParams(
        PelloryViewConstants::Instance().viewDurationQuestListDialog,
        {IsForGroup() ? DurationQuestListTab::Clan : DurationQuestListTab::City});
}

void DurationQuestTimerMenuCellPopulationHelper::PresentList() const {
    ViewPresentorUtility::PresentView(GetListViewParams());
}

} // namespace Pellory
