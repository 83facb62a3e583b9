#pragma once

#include "game/heroes/records/skill.h"
#include "game/heroes/records/skill_attribute.h"

namespace Pellory {

class SkillExtension {
public:
    /// The active level for that rank, or else for the next higher one, or else the highest. Null without any.
    static Ref<SkillLevel> GetSkillLevel(const Skill& skill, int heroRank);
    /// The lowest tier that names the skill, or the greatest `int`.
    static int GetRequiredHeroTier(const Skill& skill, int heroType);

    /// Whether an active attribute of the skill counts in one of the groups, in the context of the side it affects.
    static bool
    ContextMatchAnyAttributeInSkill(const std::string& skillId, const ValueDictionary& actingContext,
                                    const ValueDictionary& targetContext,
                                    const HashSet<std::string>& attributeGroupNames,
                                    const std::optional<HashSet<AttributeSourceType>>& attributeSourceTypes = {});
    static bool ContextMatchAnyAttribute(const Skill& skill, const ValueDictionary& actingContext,
                                         const ValueDictionary& targetContext,
                                         const HashSet<std::string>& attributeGroupNames,
                                         const std::optional<HashSet<AttributeSourceType>>& attributeSourceTypes = {}) {
        return ContextMatchAnyAttributeInSkill(skill.skillId, actingContext, targetContext, attributeGroupNames,
                                               attributeSourceTypes);
    }
};

class SkillLevelExtension {
public:
    using SkillAttributeFilter = std::function<bool(const SkillAttribute&, std::optional<AttributeSourceType> source)>;
    using AttributesBySourceType = Dictionary<AttributeSourceType, AttributeValues>;

    static Ref<Skill> GetSkill(const SkillLevel& level);
    /// Active or not.
    static Ref<SkillLevel> GetNextLevel(const SkillLevel& level);
    static bool IsAtMaxLevel(const SkillLevel& level) { return !GetNextLevel(level); }
    /// Of the first skill that has one for exactly that rank.
    static Ref<SkillLevel> GetSkillLevelFromHeroRank(int heroRank);

    /// These two give nothing, and log an error, for a skill without attributes. An amount that its curve lacks is 0.
    static std::optional<AttributeValues> GetAttributes(const SkillLevel& level,
                                                        const SkillAttributeFilter& filter = {},
                                                        std::optional<AttributeSourceType> source = {});
    static std::optional<AttributesBySourceType> GetAttributesBySourceType(const SkillLevel& level,
                                                                           const SkillAttributeFilter& filter = {});
};

} // namespace Pellory
