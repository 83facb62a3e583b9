#include "game/hud/ui/timer_menu/hero_cell_population_helper.h"

#include "game/common/pellory_view_constants.h"
#include "game/common/timers/abstract_timer_tracker.h"
#include "game/heroes/model/hero_extension.h"
#include "game/heroes/model/hero_service.h"
#include "game/heroes/model/hero_store.h"
#include "game/heroes/records/hero.h"

#include <algorithm>

namespace Pellory {
namespace {

ValueList HealViewParams(int heroType) {
    return ViewLayerPairExtension::ToViewParams(PelloryViewConstants::Instance().viewRazezeHealDialog, {heroType});
}

bool ShowNeedOfHealing(TimerMenuCell& cell) {
    const auto [hero, count] = HeroService::GetUserHeroNeedingHealing();
    if (!hero)
        return false;
    cell.iconClickParams = HealViewParams(hero->heroType);
    cell.iconBadgeCount = count;
    return true;
}

} // namespace

void HeroTimerMenuCellPopulationHelper::Observe() {
    Watch(HeroStore::Instance().userHeroes, HeroStore::Instance().heroHealingTimers);
}

bool HeroTimerMenuCellPopulationHelper::Populate(TimerMenuCell& cell) {
    return HeroStore::Instance().heroHealingTimers.IsEmpty() ? ShowNeedOfHealing(cell) : ShowHealing(cell);
}

bool HeroTimerMenuCellPopulationHelper::ShowHealing(TimerMenuCell& cell) {
    const auto& timers = HeroStore::Instance().heroHealingTimers;
    std::vector<Ref<Hero>> heroes;
    for (const auto& [heroType, timer] : timers) {
        if (Ref<Hero> hero = HeroService::GetHeroTechTree(static_cast<int>(heroType)))
            heroes.push_back(std::move(hero));
    }
    if (heroes.empty())
        return false;
    const auto rarestThenSoonest = [&](const Ref<Hero>& hero) {
        return std::pair(-hero->rarity, timers.At(hero->heroType)->completionDate);
    };
    const Ref<Hero> hero = std::ranges::min(heroes, {}, rarestThenSoonest);
    ShowTimer(cell, hero->heroType, HeroExtension::GetName(*hero));
    cell.iconClickParams = HealViewParams(hero->heroType);
    cell.iconBadgeCount = timers.Count();
    // Hides the buttons when the timer has ended, because the server completes it by itself.
    cell.hasTimerButtons = cell.timerTracker && cell.timerTracker->IsOngoing();
    return true;
}

} // namespace Pellory
