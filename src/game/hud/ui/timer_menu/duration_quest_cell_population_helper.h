#pragma once

#include "game/events/records/duration_quest.h"
#include "game/hud/ui/timer_menu/base_timer_menu_cell_population_helper.h"

namespace Pellory {

/// The row of one pool of errands: the player's own, or the group's.
class DurationQuestTimerMenuCellPopulationHelper final : public BaseTimerMenuCellPopulationHelper {
public:
    DurationQuestTimerMenuCellPopulationHelper(QuestType pool, CellProperties properties);

    /// These two leave the work to the list of errands.
    void OnCompleteClicked(int) override { PresentList(); }
    void OnRefreshWithRewardedVideo() override { PresentList(); }

private:
    void Observe() override;
    bool Populate(TimerMenuCell& cell) override;

    bool IsForGroup() const { return pool == QuestType::CLAN_DURATION_QUEST; }
    ValueList GetListViewParams() const;
    void PresentList() const;

    const QuestType pool;
};

} // namespace Pellory
