#pragma once

#include "game/heroes/records/skill.h"
#include "game/heroes/records/skill_attribute.h"

namespace Pellory {

class SkillExtension {
public:
    /// The active level of the skill at this hero rank; see `SkillLevel::heroRank`. Null if the skill has no active
    /// levels.
    static Ref<SkillLevel> GetSkillLevel(const Skill& skill, int heroRank);
    /// The lowest tier at which the hero type has the skill, or the greatest `int` if it never has.
    static int GetRequiredHeroTier(const Skill& skill, int heroType);

    /// Whether an active attribute of the skill counts in one of the attribute groups. Attributes that affect the
    /// opponent are checked with `targetContext`, and all others with `actingContext`.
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
    /// Returns the next level even if it is inactive. Null at the highest level.
    static Ref<SkillLevel> GetNextLevel(const SkillLevel& level);
    static bool IsAtMaxLevel(const SkillLevel& level) { return !GetNextLevel(level); }
    /// Searches all skills for a level with exactly this `heroRank`, and returns the first one.
    static Ref<SkillLevel> GetSkillLevelFromHeroRank(int heroRank);

    /// If the skill has no attributes, this and the next function log an error and return nothing. If an attribute's
    /// curve lacks the level, the amount is 0.
    static std::optional<AttributeValues> GetAttributes(const SkillLevel& level,
                                                        const SkillAttributeFilter& filter = {},
                                                        std::optional<AttributeSourceType> source = {});
    static std::optional<AttributesBySourceType> GetAttributesBySourceType(const SkillLevel& level,
                                                                           const SkillAttributeFilter& filter = {});
};

} // namespace Pellory
