#pragma once

#include "runtime/fields_fwd.h"
#include "runtime/value.h"

namespace Pellory {

/// A skill that hero tiers grant. Players see it as a talent.
struct Skill : SharedRecord {
    std::string skillId;
    std::string name;
    ValueDictionary style;
    bool active = false;

    static void Describe(Fields<Skill>& fields);
};

struct SkillLevel : SharedRecord {
    std::string skillId;
    /// The highest hero rank at which this level applies. The last level also applies at all higher ranks.
    int heroRank = 0;
    /// The skill's level, which is also the level at which its attribute curves are read.
    int level = 0;
    ValueDictionary style;
    bool active = false;

    static void Describe(Fields<SkillLevel>& fields);
};

/// Grants a skill to a hero type at one tier.
struct HeroTierSkill : SharedRecord {
    int heroType = 0;
    int heroTier = 0;
    std::string skillId;
    bool active = false;

    static void Describe(Fields<HeroTierSkill>& fields);
};

} // namespace Pellory
