#pragma once

#include "game/events/records/duration_quest.h"
#include "game/hud/ui/timer_menu/base_timer_menu_cell_population_helper.h"

namespace Pellory {

/// Fills the line of the timer menu for the player's own errands, or the line for those of the crew.
class DurationQuestTimerMenuCellPopulationHelper final : public BaseTimerMenuCellPopulationHelper {
public:
    DurationQuestTimerMenuCellPopulationHelper(QuestType pool, CellProperties properties);

    /// This and the next function only open the list of errands. The player completes and refreshes errands there.
    void OnCompleteClicked(int) override { PresentList(); }
    void OnRefreshWithRewardedVideo() override { PresentList(); }

private:
    void Observe() override;
    bool Populate(TimerMenuCell& cell) override;

    bool IsForGroup() const { return pool == QuestType::CLAN_DURATION_QUEST; }
    ListRef GetListViewParams() const;
    void PresentList() const;

    const QuestType pool;
};

} // namespace Pellory
