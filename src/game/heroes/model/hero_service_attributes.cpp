/*
 * Totals the attributes that a hero's tier, relics and rank grant, and picks out the heroes whose
 * attributes count in defence. A request becomes a key for a map of finished totals, and the
 * tables are read only if the map has no entry for it. The totals depend on the key and the tables
 * alone, so player data must not enter the sum unless it becomes part of the key.
 */
#include "game/core/tables/tech_tree_store.h"
#include "game/heroes/model/hero_attribute_utils.h"
#include "game/heroes/model/hero_service.h"
#include "game/heroes/model/hero_store.h"
#include "game/heroes/model/hero_tier_extension.h"
#include "game/heroes/model/user_hero_extension.h"
#include "game/heroes/records/hero_rank.h"
#include "game/heroes/records/hero_tier.h"

#include <map>

namespace Pellory {
namespace {

struct HeroAttributeQueryData {
    int heroType;
    int heroTier;
    int heroRank;
    int heroLevel;
    int relicsFilled;
    bool includeAbilities;

    // The map needs this ordering for its keys. A new input to the sum must be a field here, or
    // requests that differ only in that input would share one result.
    auto operator<=>(const HeroAttributeQueryData&) const = default;
};

std::map<HeroAttributeQueryData, AttributeValues> cachedHeroAttributes;
/// The `Version` of the `TechTreeStore` for which `cachedHeroAttributes` was calculated. It counts the store's commits,
/// whether or not the tables have changed.
uint32_t cachedTablesVersion = 0;
const ResetOnRestart resetCache([] { cachedHeroAttributes.clear(); });

AttributeValues SumAttributes(const HeroAttributeQueryData& query) {
    AttributeValues sum;
    // A missing tier drops the curves and relics, but the rank below can still contribute.
    if (const Ref<HeroTier> tier = HeroService::GetHeroTier(query.heroType, query.heroTier)) {
        for (const auto& [name, grant] : tier->attributeCurves)
            sum[name] += HeroTierExtension::GetAmountAtLevel(*grant, query.heroLevel);
        // Amounts under one name add up: 10 from a curve and 5 from a relic give 15.
        for (const auto& [name, grant] : HeroTierExtension::GetRelicGrants(*tier, query.relicsFilled))
            sum[name] += grant->value;
    }
    const Ref<HeroRank> rank = HeroService::GetHeroRank(query.heroType, query.heroRank);
    if (!rank || !query.includeAbilities)
        return sum;
    for (const Ref<HeroAbility>& ability : HeroRankExtension::GetAbilities(*rank)) {
        if (!ability)
            continue;
        for (const auto& [name, value] : ability->attributes)
            sum[name] += value;
    }
    return sum;
}

} // namespace

AttributeSourceFilter HeroService::GetDefendingHeroSourceFilterFn() {
    HashSet<int64_t> defendingHeroTypes;
    for (const auto& [heroType, hero] : HeroStore::Instance().userHeroes) {
        if (UserHeroExtension::IsActiveDefender(*hero))
            defendingHeroTypes.Add(heroType);
    }
    // This filter rejects the attributes of other heroes, unless they affect the player as a whole.
    return HeroAttributeUtils::GetAttributeSourceFilterFnMany(std::move(defendingHeroTypes));
}

AttributeValues HeroService::DetermineHeroAttributes(int heroType, int heroTier, int heroRank, int heroLevel,
                                                     int relicsFilled, bool includeAbilities) {
    const uint32_t tablesVersion = TechTreeStore::Instance().Version();
    // This must run before the lookup, or a total from older tables could be returned.
    if (cachedTablesVersion != tablesVersion) {
        cachedHeroAttributes.clear();
        cachedTablesVersion = tablesVersion;
    }
    const HeroAttributeQueryData query{heroType, heroTier, heroRank, heroLevel, relicsFilled, includeAbilities};
    auto cached = cachedHeroAttributes.find(query);
    if (cached == cachedHeroAttributes.end())
        cached = cachedHeroAttributes.emplace(query, SumAttributes(query)).first;
    return cached->second;
}

} // namespace Pellory
