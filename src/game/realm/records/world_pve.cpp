/*
 * Binds the definitions of rivals to their serialized keys and answers questions about them from
 * the tables and from attributes. The stat lookups all end in `WorldPveHeroStats::GetStat`, so a
 * missing stat counts as 0 in totals and full lists too. The energy cost and the unlock check are
 * worked out from the definition on each call, and nothing is cached here.
 */
#include "game/realm/records/world_pve.h"

#include "game/common/attributes/attribute_service.h"
#include "game/common/records/cost.h"
#include "game/common/records/reward_description.h"
#include "game/core/tables/tech_tree_store.h"
#include "game/heroes/records/pve_hero.h"
#include "runtime/fields.h"
#include "runtime/without_nulls.h"

namespace Pellory {

void WorldPveHero::Describe(Fields<WorldPveHero>& fields) {
    fields.Add("id", &WorldPveHero::id)
        .Add("pve_id", &WorldPveHero::pveId)
        .Add("hero_type", &WorldPveHero::heroType)
        .Add("max_health", &WorldPveHero::maxHealth);
}

int WorldPveHeroStats::GetStat(int heroType, const std::string& stat) {
    const Ref<PveHeroStat> record = TechTreeStore::Tables().pveHeroStats[heroType].Get(stat);
    return record ? record->value : 0;
}

int WorldPveHeroStats::GetTotalInfluenceStat(int heroType) {
    int total = 0;
    for (const char* stat : AbstractHeroStats::INFLUENCE_STATS)
        total += GetStat(heroType, stat);
    return total;
}

// The result has an entry for each name in `ALL_STATS`, so callers can't tell a stat that the
// tables lack from a real 0.
HeroStatValues WorldPveHeroStats::GetAllStats(int heroType) {
    HeroStatValues stats;
    for (const char* stat : AbstractHeroStats::ALL_STATS)
        stats.Set(stat, GetStat(heroType, stat));
    return stats;
}

Ref<PveHero> WorldPveHeroExtension::GetHero(const WorldPveHero& hero) {
    return TechTreeStore::Tables().pveHeroes[hero.heroType];
}

void WorldPveRewardTier::Describe(Fields<WorldPveRewardTier>& fields) {
    fields.Add("reward_tier", &WorldPveRewardTier::rewardTier)
        .Add("required_score", &WorldPveRewardTier::requiredScore)
        .Add("reward_descriptions", &WorldPveRewardTier::rewardDescriptions);
}

void WorldPve::Describe(Fields<WorldPve>& fields) {
    fields.Inherit<AbstractPve>()
        .Add("level", &WorldPve::level)
        .Add("defence", &WorldPve::defence)
        .Add("hitpoints", &WorldPve::hitpoints)
        .Add("max_attack_ratio", &WorldPve::maxAttackRatio)
        .Add<WithoutNulls>("pve_heroes", &WorldPve::pveHeroes)
        .Add("pve_tags", &WorldPve::pveTags)
        .Add<WithoutNulls>("pve_reward_tiers", &WorldPve::pveRewardTiers)
        .Add("conflict_type", &WorldPve::conflictType);
}

// The value is the enum name in lower case, for example "adversarial" for `ADVERSARIAL`.
DictionaryRef WorldPveExtension::GetConflictTypeContext(const WorldPve& pve) {
    return {{"conflict_type", ToLower(EnumName(pve.conflictType))}};
}

Ref<Cost> WorldPveExtension::GetEnergyCost(const WorldPve& pve) {
    return New<Cost>(RewardType::ENERGY, pve.energyType, pve.energyCost);
}

// `IsTitan` forwards to this, so a classification added here also changes the answer of
// `Site::IsTitanSite`.
bool WorldPveExtension::IsRallyTarget(const WorldPve& pve) {
    using enum AbstractPve::Classification;
    return pve.classification == BOSS || pve.classification == MASTER;
}

// The query gives the highest unlocked level for the rival's conflict type, starting from a base
// value of 0. If it returns 3, rivals up to level 3 are unlocked and level 4 is not.
bool WorldPveExtension::IsLevelUnlocked(const WorldPve& pve) {
    const float unlocked = AttributeService::Query(PelloryAttributeGroups::PVE_LEVEL_UNLOCK_ATTRIBUTE_GROUP,
                                                   /*baseValue=*/0, GetConflictTypeContext(pve));
    return unlocked >= static_cast<float>(pve.level);
}

} // namespace Pellory
