/*
 * Builds the grouped list of heroes in two passes: first over the hired heroes, then over the hero
 * types in the tables. `HeroService` decides on the group within each pass and on the sort order.
 * The result is a snapshot that doesn't follow later changes.
 */
#include "game/heroes/model/hero_roster.h"

#include "game/core/tables/tech_tree_store.h"
#include "game/heroes/model/hero_service.h"
#include "game/heroes/model/hero_store_utils.h"
#include "runtime/sort.h"

namespace Pellory {

HeroRoster HeroRoster::Current() {
    HeroRoster roster;
    const auto& hiredHeroes = HeroStoreUtils::GetHiredHeroes();
    for (const int heroType : hiredHeroes.Keys()) {
        std::vector<int>& section = HeroService::IsHeroPosted(heroType) ? roster.withRoom : roster.withoutRoom;
        section.push_back(heroType);
    }
    for (const int heroType : TechTreeStore::Tables().heroes.Keys()) {
        // Hired heroes already got a group in the first loop, so skipping them keeps each type in
        // one group only.
        if (hiredHeroes.Contains(heroType) || !HeroService::IsHeroTypeValid(heroType))
            continue;
        std::vector<int>& section = HeroService::CanHireHeroType(heroType) ? roster.unlockable : roster.locked;
        section.push_back(heroType);
    }
    for (std::vector<int>* section : {&roster.unlockable, &roster.withRoom, &roster.withoutRoom, &roster.locked})
        Sort(*section, &HeroService::CompareHeroType);
    return roster;
}

std::vector<int> HeroRoster::All() const {
    std::vector<int> all;
    for (const std::vector<int>* section : {&unlockable, &withRoom, &withoutRoom, &locked})
        all.insert(all.end(), section->begin(), section->end());
    return all;
}

} // namespace Pellory
