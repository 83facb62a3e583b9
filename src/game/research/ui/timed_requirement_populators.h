#pragma once

#include "game/common/ui/view_widget_populator.h"
#include "ui/widgets/on_enable_widget_populator.h"

namespace Pellory {

/// Shows the timed grant that runs out first, and nothing without one: "Research/TimedRequirementHud".
class ActiveTimedRequirementHudPopulator : public OnEnableWidgetPopulator {
protected:
    void RuntimeInitialize() override { ShowHud(false); }
    void StartRuntimePopulating() override;

private:
    void Refresh();
    void ShowHud(bool isShown);
};

/// Lists every timed grant that is running, with its bonuses.
class ActiveTimedRequirementDetailViewPopulator : public ViewWidgetPopulator {
public:
    static constexpr const char* CELL_LIST_KEY = "active_timed_requirement_cell_list";
    static constexpr const char* CELL_IDENTIFIER = "active_timed_requirement_row";

protected:
    void StartRuntimePopulating() override;

private:
    void Refresh();
};

} // namespace Pellory
