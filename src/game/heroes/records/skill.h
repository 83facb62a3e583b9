#pragma once

#include "runtime/fields_fwd.h"
#include "runtime/value.h"

namespace Pellory {

/// A power that hero tiers grant; the screens call it a talent.
struct Skill : SharedRecord {
    std::string skillId;
    std::string name;
    ValueDictionary style;
    bool active = false;

    static void Describe(Fields<Skill>& fields);
};

struct SkillLevel : SharedRecord {
    std::string skillId;
    /// The hero rank from which this level applies.
    int heroRank = 0;
    /// The index into the skill's attribute curves.
    int level = 0;
    ValueDictionary style;
    bool active = false;

    static void Describe(Fields<SkillLevel>& fields);
};

/// Grants a skill to a tier.
struct HeroTierSkill : SharedRecord {
    int heroType = 0;
    int heroTier = 0;
    std::string skillId;
    bool active = false;

    static void Describe(Fields<HeroTierSkill>& fields);
};

} // namespace Pellory
