#pragma once

#include "game/heroes/records/skill.h"
#include "game/heroes/records/skill_attribute.h"

namespace Pellory {

class SkillExtension {
public:
    /// Returns the skill's level at this hero rank; see `SkillLevel::heroRank`. Inactive levels are ignored. Null if
    /// the skill has no active levels.
    static Ref<SkillLevel> GetSkillLevel(const Skill& skill, int heroRank);
    /// Returns the lowest tier at which heroes of this type get the skill, or the greatest `int` if they never get it.
    /// Also considers `HeroTierSkill` records that are marked as inactive.
    static int GetRequiredHeroTier(const Skill& skill, int heroType);

    /// Whether the skill has an active attribute that belongs to one of the attribute groups and applies in its
    /// context. For attributes that affect the opponent, the context is `opponentContext`. For all others, it is
    /// `ownContext`. If `attributeSourceTypes` is set, only attributes whose `source` it contains are considered.
    static bool
    ContextMatchAnyAttributeInSkill(const std::string& skillId, const DictionaryRef& ownContext,
                                    const DictionaryRef& opponentContext,
                                    const HashSet<std::string>& attributeGroupNames,
                                    const std::optional<HashSet<AttributeSourceType>>& attributeSourceTypes = {});
    static bool ContextMatchAnyAttribute(const Skill& skill, const DictionaryRef& ownContext,
                                         const DictionaryRef& opponentContext,
                                         const HashSet<std::string>& attributeGroupNames,
                                         const std::optional<HashSet<AttributeSourceType>>& attributeSourceTypes = {}) {
        return ContextMatchAnyAttributeInSkill(skill.skillId, ownContext, opponentContext, attributeGroupNames,
                                               attributeSourceTypes);
    }
};

class SkillLevelExtension {
public:
    using SkillAttributeFilter =
        std::function<bool(const SkillAttribute&, std::optional<AttributeSourceType> wantedSource)>;
    using AttributesBySourceType = Dictionary<AttributeSourceType, AttributeValues>;

    static Ref<Skill> GetSkill(const SkillLevel& level);
    /// Returns the next level even if it is inactive. Null at the highest level.
    static Ref<SkillLevel> GetNextLevel(const SkillLevel& level);
    static bool IsAtMaxLevel(const SkillLevel& level) { return !GetNextLevel(level); }
    /// Searches all skills for a level with exactly this `heroRank`, and returns the first one.
    static Ref<SkillLevel> GetSkillLevelFromHeroRank(int heroRank);

    /// Returns the amounts of the skill's attributes at this level. If `filter` is set, leaves out the attributes for
    /// which it returns false. `wantedSource` is only passed on to `filter`. If the tables lack the skill's
    /// attributes, logs an error and returns null.
    static std::optional<AttributeValues> GetAttributes(const SkillLevel& level,
                                                        const SkillAttributeFilter& filter = {},
                                                        std::optional<AttributeSourceType> wantedSource = {});
    static std::optional<AttributesBySourceType> GetAttributesBySourceType(const SkillLevel& level,
                                                                           const SkillAttributeFilter& filter = {});
};

} // namespace Pellory
