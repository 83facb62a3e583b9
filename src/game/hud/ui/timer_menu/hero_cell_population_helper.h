#pragma once

#include "game/hud/ui/timer_menu/base_timer_menu_cell_population_helper.h"

namespace Pellory {

/// The one row for all who are healing or, while nobody is, for all who need to.
class HeroTimerMenuCellPopulationHelper final : public BaseTimerMenuCellPopulationHelper {
public:
    explicit HeroTimerMenuCellPopulationHelper(CellProperties properties)
        : BaseTimerMenuCellPopulationHelper(TimerType::HERO_HEALING, DEFAULT_TIMER_ID, std::move(properties)) {}

private:
    void Observe() override;
    bool Populate(TimerMenuCell& cell) override;

    bool ShowHealing(TimerMenuCell& cell);
};

} // namespace Pellory
