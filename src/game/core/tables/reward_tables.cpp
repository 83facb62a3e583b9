/*
 * Supplies the entries of `TechTreeTable` for rewards and skills, in which both identifiers of a
 * table are the same text.
 */
#include "game/core/tables/tech_tree_table_access.h"

namespace Pellory {

std::vector<TechTreeTable> TechTreeTable::RewardTables() {
    // Only `skillAttributes` passes a merge rule; the similarly named `skillEncounterAttributes`
    // does not.
    return {
        TABLE(rewardDeepLinks, "reward_deep_links", "reward_deep_links", "Reward Deep Links"),
        TABLE(rewardProxies, "reward_proxies", "reward_proxies", "Reward Proxies"),
        TABLE(skillAttributes, "skill_attributes", "skill_attributes", "Skill Attributes",
              MergeRule::RemoveNullOrEmpty),
        TABLE(skillEncounterAttributes, "skill_encounter_attributes", "skill_encounter_attributes",
              "Skill Encounter Attributes"),
        TABLE(skillLevels, "skill_levels", "skill_levels", "SkillLevels"),
        TABLE(skills, "skills", "skills", "Skills"),
    };
}

} // namespace Pellory
