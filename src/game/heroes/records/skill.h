#pragma once

#include "runtime/fields_fwd.h"
#include "runtime/value.h"

namespace Pellory {

/// A skill that hero tiers grant. Players see it as a talent.
struct Skill : SharedRecord {
    std::string skillId;
    std::string name;
    SharedDictionary style;
    bool active = false;

    static void Describe(Fields<Skill>& fields);
};

struct SkillLevel : SharedRecord {
    std::string skillId;
    /// The highest hero rank at which the skill has this level. The skill's last level has no such limit.
    int heroRank = 0;
    int level = 0;
    SharedDictionary style;
    bool active = false;

    static void Describe(Fields<SkillLevel>& fields);
};

/// A skill that heroes of the type `heroType` have while they are at the tier `heroTier`.
struct HeroTierSkill : SharedRecord {
    int heroType = 0;
    int heroTier = 0;
    std::string skillId;
    bool active = false;

    static void Describe(Fields<HeroTierSkill>& fields);
};

} // namespace Pellory
