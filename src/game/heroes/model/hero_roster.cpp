#include "game/heroes/model/hero_roster.h"

#include "game/core/tables/tech_tree_store.h"
#include "game/heroes/model/hero_service.h"
#include "game/heroes/model/hero_store_utils.h"
#include "runtime/sort.h"

namespace Pellory {

HeroRoster HeroRoster::Current() {
    HeroRoster roster;
    const auto& hired = HeroStoreUtils::GetHiredHeroes();
    for (const int type : hired.Keys())
        (HeroService::IsHeroPosted(type) ? roster.posted : roster.unlocked).push_back(type);
    for (const auto& [type, tiers] : TechTreeStore::Tables().heroTiers) {
        if (!hired.Contains(type) && HeroService::IsHeroTypeValid(type))
            (HeroService::CanHireHeroType(type) ? roster.unlockable : roster.locked).push_back(type);
    }
    for (std::vector<int>* section : {&roster.unlockable, &roster.posted, &roster.unlocked, &roster.locked})
        Sort(*section, &HeroService::CompareHeroType);
    return roster;
}

std::vector<int> HeroRoster::All() const {
    std::vector<int> all;
    for (const std::vector<int>* section : {&unlockable, &posted, &unlocked, &locked})
        all.insert(all.end(), section->begin(), section->end());
    return all;
}

} // namespace Pellory
