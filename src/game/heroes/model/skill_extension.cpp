#include "game/heroes/model/skill_extension.h"

#include "foundation/logging/logging.h"
#include "game/common/attributes/attribute_service.h"
#include "game/common/attributes/attribute_tech_tree_utils.h"
#include "game/core/tables/tech_tree_store.h"

namespace Pellory {
namespace {

const std::vector<Ref<SkillAttribute>>* FindAttributes(const SkillLevel& level) {
    const auto* attributes = TechTreeStore::Tables().skillAttributes.Find(level.skillId);
    if (!attributes)
        Logging::LogError("Skill {0} has no attributes!", level.skillId);
    return attributes;
}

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
    int highest = 0;
    int next = std::numeric_limits<int>::max();
    for (const auto& [rank, level] : *levels) {
        if (!IsInUse(level))
            continue;
        highest = std::max(highest, rank);
        if (rank >= heroRank)
            next = std::min(next, rank);
    }
    return levels->Get(std::min(highest, next));
}

int SkillExtension::GetRequiredHeroTier(const Skill& skill, int heroType) {
    const auto namesSkill = [&](const Ref<HeroTierSkill>& grant) { return grant && grant->skillId == skill.skillId; };
    int lowest = std::numeric_limits<int>::max();
    for (const auto& [tier, grants] : TechTreeStore::Tables().heroTierSkills[heroType]) {
        if (std::ranges::any_of(grants, namesSkill))
            lowest = std::min(lowest, tier);
    }
    return lowest;
}

bool SkillExtension::ContextMatchAnyAttributeInSkill(
    const std::string& skillId, const ValueDictionary& actingContext, const ValueDictionary& targetContext,
    const HashSet<std::string>& attributeGroupNames,
    const std::optional<HashSet<AttributeSourceType>>& attributeSourceTypes) {
    return std::ranges::any_of(TechTreeStore::Tables().skillAttributes[skillId], [&](const Ref<SkillAttribute>& each) {
        if (!IsInUse(each) || (attributeSourceTypes && !attributeSourceTypes->Contains(each->source)))
            return false;
        const std::string& group = each->attributeGroupName;
        const ValueDictionary& context = each->affectedHeroScope == HeroScope::TARGET ? targetContext : actingContext;
        return !group.empty() && attributeGroupNames.Contains(group) &&
               AttributeService::ContextMatchAttribute(group, each->attributeName, context);
    });
}

Ref<Skill> SkillLevelExtension::GetSkill(const SkillLevel& level) {
    return TechTreeStore::Tables().skills[level.skillId];
}

Ref<SkillLevel> SkillLevelExtension::GetNextLevel(const SkillLevel& level) {
    Ref<SkillLevel> next;
    for (const auto& [rank, each] : TechTreeStore::Tables().skillLevels[level.skillId]) {
        if (each && each->heroRank > level.heroRank && (!next || each->heroRank < next->heroRank))
            next = each;
    }
    return next;
}

Ref<SkillLevel> SkillLevelExtension::GetSkillLevelFromHeroRank(int heroRank) {
    for (const auto& [skillId, levels] : TechTreeStore::Tables().skillLevels) {
        if (const Ref<SkillLevel> level = levels.Get(heroRank))
            return level;
    }
    return nullptr;
}

std::optional<AttributeValues> SkillLevelExtension::GetAttributes(const SkillLevel& level,
                                                                  const SkillAttributeFilter& filter,
                                                                  std::optional<AttributeSourceType> source) {
    const auto* attributes = FindAttributes(level);
    if (!attributes)
        return std::nullopt;
    AttributeValues amounts;
    for (const Ref<SkillAttribute>& attribute : *attributes) {
        if (attribute && (!filter || filter(*attribute, source)))
            amounts.Set(attribute->attributeName, AmountOf(*attribute, level));
    }
    return amounts;
}

std::optional<SkillLevelExtension::AttributesBySourceType>
SkillLevelExtension::GetAttributesBySourceType(const SkillLevel& level, const SkillAttributeFilter& filter) {
    const auto* attributes = FindAttributes(level);
    if (!attributes)
        return std::nullopt;
    AttributesBySourceType amounts;
    for (const Ref<SkillAttribute>& attribute : *attributes) {
        if (attribute && (!filter || filter(*attribute, std::nullopt)))
            amounts[SkillAttributeExtension::GetSourceType(*attribute)].Set(attribute->attributeName,
                                                                            AmountOf(*attribute, level));
    }
    return amounts;
}

} // namespace Pellory
