/*
 * Answers questions about a hero tier from the tables: its costs, the ranks it opens, its skills,
 * and the attributes from its level curves and relic slots. The skill methods build on one
 * another, from the list for one tier to the difference between two. Except for `GetHeroTier`,
 * methods that need the tables directly use `Tables()` without a null check.
 */
#include "game/heroes/model/hero_tier_extension.h"

#include "game/common/attributes/attribute_tech_tree_utils.h"
#include "game/core/tables/tech_tree_store.h"
#include "game/heroes/records/hero_rank.h"
#include "game/heroes/records/hero_tier.h"
#include "game/heroes/records/skill.h"

namespace Pellory {

Ref<HeroTier> HeroTierExtension::GetHeroTier(int heroType, int heroTier) {
    const AccessibleTechTree* tables = TechTreeStore::TryTables();
    return tables ? tables->heroTiers[heroType].Get(heroTier) : nullptr;
}

int HeroTierExtension::GetResourceCost(const HeroTier& tier, ResourceInfo::Type type) {
    switch (type) {
    case ResourceInfo::Type::RES1: return tier.costRes1;
    case ResourceInfo::Type::RES2: return tier.costRes2;
    case ResourceInfo::Type::RES3: return tier.costRes3;
    case ResourceInfo::Type::RES4: return tier.costRes4;
    }
    return 0;
}

// Takes the highest matching rank number, whatever the order of the rows. If ranks 1, 2 and 3
// require tiers 1, 2 and 4, tier 3 gives 2. The result is 0 if no rank matches.
int HeroTierExtension::GetMaxRank(int heroType, int heroTier) {
    // Ranks that require no tier don't count.
    int highestUnlockedByTier = 0;
    for (const auto& [rankNumber, rank] : TechTreeStore::Tables().heroRanks[heroType]) {
        if (IsActiveRow(rank) && rank->tierRequired && *rank->tierRequired <= heroTier)
            highestUnlockedByTier = std::max(highestUnlockedByTier, rankNumber);
    }
    return highestUnlockedByTier;
}

std::vector<Ref<Skill>> HeroTierExtension::GetSkills(int heroType, int heroTier) {
    const AccessibleTechTree& tables = TechTreeStore::Tables();
    std::vector<Ref<Skill>> skills;
    for (const Ref<HeroTierSkill>& tierSkill : tables.heroTierSkills[heroType].Get(heroTier)) {
        // Both the link between tier and skill and the skill itself must be active. An inactive
        // link yields null, which the next check filters out.
        const Ref<Skill> skill = IsActiveRow(tierSkill) ? tables.skills[tierSkill->skillId] : nullptr;
        if (IsActiveRow(skill))
            skills.push_back(skill);
    }
    return skills;
}

std::vector<Ref<Skill>> HeroTierExtension::GetSkills(const HeroTier& tier) {
    return GetSkills(tier.heroType, tier.heroTier);
}

// Only the two end points are compared. With skills A and B now and A, B and C at `laterTier`, the
// result is C. A skill listed solely for a tier in between is not reported.
std::vector<Ref<Skill>> HeroTierExtension::GetSkillsGainedUntil(const HeroTier& tier, int laterTier) {
    std::vector<Ref<Skill>> gainedSkills = GetSkills(tier.heroType, laterTier);
    for (const Ref<Skill>& currentSkill : GetSkills(tier))
        std::erase(gainedSkills, currentSkill);
    return gainedSkills;
}

std::vector<Ref<Skill>> HeroTierExtension::GetSkillsUnlockedAtNextTier(const HeroTier& tier) {
    return GetSkillsGainedUntil(tier, tier.heroTier + 1);
}

float HeroTierExtension::GetAmountAtLevel(const HeroTierLevelAttribute& grant, int level) {
    if (!grant.attributeCurveId)
        return grant.addition;
    // An addition of 5 and a curve value of 12 give 17. If the curve has no value for the level,
    // only the addition counts.
    return grant.addition + AttributeTechTreeUtils::GetCurveValue(*grant.attributeCurveId, level).value_or(0);
}

std::vector<KeyValue<std::string, Ref<HeroTierRelicSlotAttribute>>>
HeroTierExtension::GetRelicGrants(const HeroTier& tier, int filledSlotBits) {
    // A list keeps grants of the same name from different slots apart, so that the caller can add
    // them all up.
    std::vector<KeyValue<std::string, Ref<HeroTierRelicSlotAttribute>>> grants;
    for (const auto& [slotId, slot] : tier.relicSlots) {
        if (!HeroTierRelicSlot::IsFilled(slotId, filledSlotBits))
            continue;
        for (const auto& grant : slot->relicAttributes)
            grants.push_back(grant);
    }
    return grants;
}

} // namespace Pellory
