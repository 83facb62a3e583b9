/*
 * Fills the healing line of the timer menu. While there are healing timers, the line follows the
 * timer of one hero and its badge counts them all. Otherwise it links to a hero who needs healing,
 * or is hidden if there is none.
 */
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

ListRef HealViewParams(int heroType) {
    return ViewLayerPairExtension::ToViewParams(PelloryViewConstants::Instance().viewRazezeHealDialog, {heroType});
}

/// Shows that heroes need healing. Returns false if none does.
bool ShowNeedOfHealing(TimerMenuCell& cell) {
    const auto [rarestHero, heroCount] = HeroService::GetUserHeroNeedingHealing();
    if (!rarestHero)
        return false;
    cell.iconClickParams = HealViewParams(rarestHero->heroType);
    cell.iconBadgeCount = heroCount;
    return true;
}

} // namespace

void HeroTimerMenuCellPopulationHelper::Observe() {
    Watch(HeroStore::Instance().userHeroes, HeroStore::Instance().heroHealingTimers);
}

bool HeroTimerMenuCellPopulationHelper::Populate(TimerMenuCell& cell) {
    const bool isAnyHeroHealing = !HeroStore::Instance().heroHealingTimers.IsEmpty();
    return isAnyHeroHealing ? ShowHealing(cell) : ShowNeedOfHealing(cell);
}

bool HeroTimerMenuCellPopulationHelper::ShowHealing(TimerMenuCell& cell) {
    const auto& healingTimers = HeroStore::Instance().heroHealingTimers;
    std::vector<Ref<Hero>> heroesBeingHealed;
    // A hero's type is the key of their row in the tables.
    for (const auto& [heroType, timer] : healingTimers) {
        // A timer whose hero has no row is skipped here, though the badge below still counts it.
        if (Ref<Hero> hero = HeroService::GetHeroTechTree(static_cast<int>(heroType)))
            heroesBeingHealed.push_back(std::move(hero));
    }
    if (heroesBeingHealed.empty())
        return false;
    // The rarity is negated so that the minimum picks the greatest. With rarities 3, 5 and 5, the
    // keys begin with -3, -5 and -5, and of the two heroes at -5 the one with the earlier
    // completion date wins.
    const auto rarestThenSoonest = [&](const Ref<Hero>& hero) {
        return std::pair(-hero->rarity, healingTimers.At(hero->heroType)->completionDate);
    };
    const Ref<Hero> shownHero = std::ranges::min(heroesBeingHealed, {}, rarestThenSoonest);
    // The hero's type also serves as the timer's id. This call must precede the check for the
    // buttons, which reads the tracker that it puts into `cell`.
    ShowTimer(cell, shownHero->heroType, HeroExtension::GetName(*shownHero));
    cell.iconClickParams = HealViewParams(shownHero->heroType);
    cell.iconBadgeCount = healingTimers.Count();
    // Hides the buttons when the timer has ended, because the server completes it by itself.
    cell.hasTimerButtons = cell.timerTracker && cell.timerTracker->IsOngoing();
    return true;
}

} // namespace Pellory
