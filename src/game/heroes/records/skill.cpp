/*
 * Binds the members of the skill records to named data fields; skillId links levels and hero tiers
 * to their skill.
 */
#include "game/heroes/records/skill.h"

#include "runtime/fields.h"

namespace Pellory {

void Skill::Describe(Fields<Skill>& fields) {
    fields.Add("skill_id", &Skill::skillId)
        .Add("name", &Skill::name)
        .Add("style", &Skill::style)
        .Add("active", &Skill::active);
}

// If levels 1 and 2 have the hero ranks 3 and 6, a hero of rank 4 has the skill at level 2.
void SkillLevel::Describe(Fields<SkillLevel>& fields) {
    fields.Add("skill_id", &SkillLevel::skillId)
        .Add("hero_rank", &SkillLevel::heroRank)
        .Add("level", &SkillLevel::level)
        .Add("style", &SkillLevel::style)
        .Add("active", &SkillLevel::active);
}

void HeroTierSkill::Describe(Fields<HeroTierSkill>& fields) {
    fields.Add("hero_type", &HeroTierSkill::heroType)
        .Add("hero_tier", &HeroTierSkill::heroTier)
        .Add("skill_id", &HeroTierSkill::skillId)
        .Add("active", &HeroTierSkill::active);
}

} // namespace Pellory
