/*
 * Looks up skill levels, tier requirements and attribute amounts in the tech tree tables.
 * `SkillExtension` starts from a skill and finds the level for a hero rank, the tier that grants
 * it, or whether its attributes apply in a context. `SkillLevelExtension` starts from a level and
 * finds its skill, the level after it and the amounts of its attributes. Nothing is cached here,
 * so each call reads the tables again.
 */
#include "game/heroes/model/skill_extension.h"

#include "foundation/logging/logging.h"
#include "game/common/attributes/attribute_service.h"
#include "game/common/attributes/attribute_tech_tree_utils.h"
#include "game/core/tables/tech_tree_store.h"

namespace Pellory {
namespace {

// Returns a pointer so that callers can tell a skill without an entry (null, logged) from one
// whose attribute list is empty.
const std::vector<Ref<SkillAttribute>>* FindAttributes(const SkillLevel& level) {
    const auto* attributes = TechTreeStore::Tables().skillAttributes.Find(level.skillId);
    if (!attributes)
        Logging::LogError("Skill {0} has no attributes!", level.skillId);
    return attributes;
}

// The curve is read at `level.level`, not at `heroRank`, which only serves to select the level. An
// attribute whose curve gives no value here counts as 0 instead of being left out.
float AmountOf(const SkillAttribute& attribute, const SkillLevel& level) {
    return AttributeTechTreeUtils::GetCurveValue(attribute.attributeAmountCurveId, level.level).value_or(0);
}

} // namespace

Ref<SkillLevel> SkillExtension::GetSkillLevel(const Skill& skill, int heroRank) {
    const auto* levels = TechTreeStore::Tables().skillLevels.Find(skill.skillId);
    if (!levels) {
        Logging::LogError("SkillLevels for {0} do not exist", skill.skillId);
        return nullptr;
    }
    // A level applies up to the hero rank that is its key, but the last level has no limit. So the hero has the level
    // with the lowest key that isn't below their rank, or else the last level.
    int lastKey = 0;
    // With active keys 5, 10 and 15, rank 7 matches 10 and 15, and the minimum keeps 10. Rank 20
    // matches none, so `lastKey`, 15, is used. Taking the minimum and maximum makes the result
    // independent of the order of the rows.
    std::optional<int> matchingKey;
    for (const auto& [highestRank, level] : *levels) {
        if (!IsActiveRow(level))
            continue;
        lastKey = std::max(lastKey, highestRank);
        if (highestRank >= heroRank)
            matchingKey = std::min(matchingKey.value_or(highestRank), highestRank);
    }
    // If no row is active, `lastKey` is still 0. The null result then relies on the table having
    // no row with key 0.
    return levels->Get(matchingKey.value_or(lastKey));
}

int SkillExtension::GetRequiredHeroTier(const Skill& skill, int heroType) {
    const auto grantsThisSkill = [&](const Ref<HeroTierSkill>& tierSkill) {
        return tierSkill && tierSkill->skillId == skill.skillId;
    };
    // Several tiers can list the same skill, so the loop goes through all of them: for tiers 5 and
    // 3, the result is 3. The start value remains if no tier matches, and a check such as
    // `heroTier >= requiredTier` then fails for ordinary tiers.
    int lowestTier = std::numeric_limits<int>::max();
    for (const auto& [tier, tierSkills] : TechTreeStore::Tables().heroTierSkills[heroType]) {
        if (std::ranges::any_of(tierSkills, grantsThisSkill))
            lowestTier = std::min(lowestTier, tier);
    }
    return lowestTier;
}

bool SkillExtension::ContextMatchAnyAttributeInSkill(
    const std::string& skillId, const DictionaryRef& ownContext, const DictionaryRef& opponentContext,
    const HashSet<std::string>& attributeGroupNames,
    const std::optional<HashSet<AttributeSourceType>>& attributeSourceTypes) {
    const auto appliesInContext = [&](const Ref<SkillAttribute>& attribute) {
        if (!IsActiveRow(attribute) || (attributeSourceTypes && !attributeSourceTypes->Contains(attribute->source)))
            return false;
        const std::string& group = attribute->attributeGroupName;
        // One skill can have attributes for both sides, so the context is chosen for each
        // attribute and not once per call.
        const bool affectsOpponent = attribute->affectedHeroScope == HeroScope::TARGET;
        return !group.empty() && attributeGroupNames.Contains(group) &&
               AttributeService::ContextMatchAttribute(group, attribute->attributeName,
                                                       affectsOpponent ? opponentContext : ownContext);
    };
    return std::ranges::any_of(TechTreeStore::Tables().skillAttributes[skillId], appliesInContext);
}

Ref<Skill> SkillLevelExtension::GetSkill(const SkillLevel& level) {
    return TechTreeStore::Tables().skills[level.skillId];
}

Ref<SkillLevel> SkillLevelExtension::GetNextLevel(const SkillLevel& level) {
    Ref<SkillLevel> nextLevel;
    for (const auto& [rank, candidate] : TechTreeStore::Tables().skillLevels[level.skillId]) {
        // This compares the `heroRank` fields, not the keys, and the comparison is strict so that
        // the level itself never counts as its own successor. From rank 5 with rows 15, 5 and 10,
        // it first takes 15 and then replaces it with 10.
        if (candidate && candidate->heroRank > level.heroRank &&
            (!nextLevel || candidate->heroRank < nextLevel->heroRank))
            nextLevel = candidate;
    }
    return nextLevel;
}

Ref<SkillLevel> SkillLevelExtension::GetSkillLevelFromHeroRank(int heroRank) {
    // If several skills have a level at this rank, the order in which the table is iterated
    // decides which one is returned.
    for (const auto& [skillId, levels] : TechTreeStore::Tables().skillLevels) {
        if (const Ref<SkillLevel> level = levels.Get(heroRank))
            return level;
    }
    return nullptr;
}

std::optional<AttributeValues> SkillLevelExtension::GetAttributes(const SkillLevel& level,
                                                                  const SkillAttributeFilter& filter,
                                                                  std::optional<AttributeSourceType> wantedSource) {
    const auto* attributes = FindAttributes(level);
    if (!attributes)
        return std::nullopt;
    AttributeValues amounts;
    for (const Ref<SkillAttribute>& attribute : *attributes) {
        // An empty `filter` must be tested before the call, because calling an empty
        // `std::function` throws.
        if (attribute && (!filter || filter(*attribute, wantedSource)))
            amounts.Set(attribute->attributeName, AmountOf(*attribute, level));
    }
    return amounts;
}

std::optional<SkillLevelExtension::AttributesBySourceType>
SkillLevelExtension::GetAttributesBySourceType(const SkillLevel& level, const SkillAttributeFilter& filter) {
    // Null means that the tables have no attributes for the skill. If `filter` rejects everything,
    // the result is an empty dictionary instead.
    const auto* attributes = FindAttributes(level);
    if (!attributes)
        return std::nullopt;
    AttributesBySourceType amounts;
    for (const Ref<SkillAttribute>& attribute : *attributes) {
        // The result isn't limited to one source type, so `filter` gets no wanted one.
        if (attribute && (!filter || filter(*attribute, /*wantedSource=*/std::nullopt)))
            amounts[SkillAttributeExtension::GetSourceType(*attribute)].Set(attribute->attributeName,
                                                                            AmountOf(*attribute, level));
    }
    return amounts;
}

} // namespace Pellory
