#pragma once

#include "game/common/ui/view_widget_populator.h"
#include "game/hud/ui/timer_menu/base_timer_menu_cell_population_helper.h"

#include <map>

namespace Pellory {

/// One list of all the player's running work, and of the slots that stand idle. Each row has a helper that builds
/// it; this only orders the rows and routes their buttons.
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

    /// In the order of their rows, all of a type together.
    std::vector<Ref<Helper>> CreateHelpers() const;
    void OnCellUpdate(TimerType timerType, int64_t id, const std::optional<TimerMenuCell>& cell);
    void PopulateCell(const ValueDictionary& data, TimerType timerType, const TimerMenuCell& cell) const;
    void RefreshTimerCellDataList();

    /// Null when no row shows it.
    Ref<Helper> FindHelper(const AbstractTimerTracker& tracker) const;
    void OnCompleteClicked(const Tracker& tracker);
    void OnRequestHelpClicked(const Tracker& tracker);
    void OnSpeedupWithRewardedVideo(const Tracker& tracker, const Handle<SceneNode>& anchor);
    void OnRefreshWithRewardedVideo(TimerType timerType);

    Ref<RewardedVideoDisplaySetting> rewardedVideoDisplaySetting;
    Helper::CellProperties constructionTimerMenuCellProperties;
    Helper::CellProperties researchTimerMenuCellProperties;
    Helper::CellProperties cityDurationQuestTimerMenuCellProperties;
    Helper::CellProperties clanDurationQuestTimerMenuCellProperties;
    Helper::CellProperties heroHealTimerMenuCellProperties;

    ValueList timerCellDataList;
    Dictionary<TimerType, std::map<int64_t, ValueDictionary>> timerTypeToCellData;
    std::vector<Ref<Helper>> timerMenuCellPopulationHelpers;
    /// Keeps the fades of all rows in step.
    float initialCrossFadingStartTime = 0;
};

} // namespace Pellory
