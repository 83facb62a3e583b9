/*
 * Binds rank and ability records to their string keys and looks them up in the tables. A rank is
 * found by hero type and rank number, and its ability ids then lead to the ability records.
 */
#include "game/heroes/records/hero_rank.h"

#include "game/core/tables/tech_tree_store.h"
#include "runtime/fields.h"

namespace Pellory {

void HeroRank::Describe(Fields<HeroRank>& fields) {
    fields.Add("hero_type", &HeroRank::heroType)
        .Add("hero_rank", &HeroRank::heroRank)
        .Add("name", &HeroRank::name)
        .Add("description", &HeroRank::description)
        .Add("displayed_asset", &HeroRank::displayedAsset)
        .Add("rarity", &HeroRank::rarity)
        .Add("cost_time", &HeroRank::costTime)
        .Add("cost_res1", &HeroRank::costRes1)
        .Add("cost_res2", &HeroRank::costRes2)
        .Add("cost_res3", &HeroRank::costRes3)
        .Add("cost_res4", &HeroRank::costRes4)
        .Add("cost_points", &HeroRank::costPoints)
        .Add("shards_required", &HeroRank::shardsRequired)
        .Add("tier_required", &HeroRank::tierRequired)
        .Add("active", &HeroRank::active)
        .Add("abilities", &HeroRank::abilities);
}

void HeroAbility::Describe(Fields<HeroAbility>& fields) {
    fields.Add("hero_ability_id", &HeroAbility::heroAbilityId)
        .Add("name", &HeroAbility::name)
        .Add("description", &HeroAbility::description)
        .Add("displayed_asset", &HeroAbility::displayedAsset)
        .Add("is_ability", &HeroAbility::isAbility)
        .Add("is_global", &HeroAbility::isGlobal)
        .Add("active", &HeroAbility::active)
        .Add("attributes", &HeroAbility::attributes);
}

Ref<HeroRank> HeroRankExtension::GetHeroRank(int heroType, int heroRank) {
    const AccessibleTechTree* tables = TechTreeStore::TryTables();
    // While the tables aren't available the result is null, the same as for a missing rank, so a
    // caller can't tell the two apart.
    return tables ? tables->heroRanks[heroType].Get(heroRank) : nullptr;
}

std::vector<Ref<HeroAbility>> HeroRankExtension::GetAbilities(const HeroRank& rank) {
    std::vector<Ref<HeroAbility>> abilities;
    // The result keeps the order of the ids, so its entries can be matched to them by index.
    // Leaving out null entries would break that match.
    for (const int id : rank.abilities)
        abilities.push_back(TechTreeStore::Tables().heroAbilities[id]);
    return abilities;
}

} // namespace Pellory
