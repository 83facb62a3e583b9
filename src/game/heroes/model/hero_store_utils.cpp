/*
 * Derives two lookups from the hero store: the player's own valid heroes, and the hero type in
 * each occupied post. Both are built on demand and kept until their version number changes. The
 * lookup by post ignores the tables, so its version counts only changes to the heroes.
 */
#include "game/heroes/model/hero_store_utils.h"

#include "foundation/collections/versioned_lazy.h"
#include "game/core/tables/tech_tree_store.h"
#include "game/heroes/model/hero_service.h"
#include "game/heroes/model/hero_store.h"

#include <map>

namespace Pellory {
namespace {

uint32_t HeroesVersion() {
    return HeroStore::Instance().userHeroes.TransactionCount();
}

/// Returns a number that changes with the heroes and the tables, because the tables decide which hero types are valid.
uint32_t HeroesAndTablesVersion() {
    const AccessibleTechTree* tables = TechTreeStore::TryTables();
    // A rise in either number changes the sum: 7 + 3 is 10, and new tables make it 7 + 4 = 11.
    // This relies on neither number falling, since a fall could cancel out a rise.
    return HeroesVersion() + (tables ? tables->Version() : 0);
}

Dictionary<int, Ref<UserHero>> PopulateHiredHeroes() {
    Dictionary<int, Ref<UserHero>> hired;
    for (const auto& [heroType, hero] : HeroStore::Instance().userHeroes) {
        if (hero->active && HeroService::IsHeroTypeValid(heroType))
            hired.Set(heroType, hero);
    }
    return hired;
}

std::map<int, int> PopulatePostedHeroes() {
    std::map<int, int> heroTypesByPost;
    for (const auto& [heroType, hero] : HeroStore::Instance().userHeroes) {
        // Heroes without a post are left out. Unlike above, neither `active` nor the validity of
        // the type is checked. If two heroes had the same post, the one visited last would stay.
        if (hero->postId)
            heroTypesByPost[*hero->postId] = heroType;
    }
    return heroTypesByPost;
}

VersionedLazy<Dictionary<int, Ref<UserHero>>> hiredHeroes(&HeroesAndTablesVersion, &PopulateHiredHeroes);
VersionedLazy<std::map<int, int>> postedHeroTypes(&HeroesVersion, &PopulatePostedHeroes);
const ResetOnRestart resetCaches([] {
    hiredHeroes.Clear();
    postedHeroTypes.Clear();
});

} // namespace

const Dictionary<int, Ref<UserHero>>& HeroStoreUtils::GetHiredHeroes() {
    return hiredHeroes.GetValue();
}

std::vector<int> HeroStoreUtils::GetPostedHeroTypes() {
    std::vector<int> heroTypes;
    for (const auto& [postId, heroType] : postedHeroTypes.GetValue())
        heroTypes.push_back(heroType);
    return heroTypes;
}

std::optional<int> HeroStoreUtils::GetHeroTypeInPost(int postId) {
    const std::map<int, int>& heroTypesByPost = postedHeroTypes.GetValue();
    const auto found = heroTypesByPost.find(postId);
    return found == heroTypesByPost.end() ? std::nullopt : std::optional(found->second);
}

} // namespace Pellory
