#pragma once

#include "game/hud/ui/timer_menu/base_timer_menu_cell_population_helper.h"

namespace Pellory {

/// Fills the line of the timer menu for healing. It shows one of the heroes who are being healed, and how many there
/// are. If nobody is being healed, it shows how many heroes need healing.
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
