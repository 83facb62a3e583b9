#pragma once

#include "game/inventory/records/resource.h"
#include "runtime/dictionary.h"

namespace Pellory {

struct HeroTier;
struct HeroTierLevelAttribute;
struct HeroTierRelicSlotAttribute;
struct Skill;

/// What follows from a tier's catalogue record.
class HeroTierExtension {
public:
    static Ref<HeroTier> GetHeroTier(int heroType, int heroTier);

    /// What the tier-up to this tier costs of one resource.
    static int GetResourceCost(const HeroTier& tier, ResourceInfo::Type type);
    /// The highest active rank that the tier opens, or 0. A rank that names no tier never counts.
    static int GetMaxRank(int heroType, int heroTier);

    /// The active ones.
    static std::vector<Ref<Skill>> GetSkills(int heroType, int heroTier);
    static std::vector<Ref<Skill>> GetSkills(const HeroTier& tier);
    /// Those of the tier `later` that this one does not grant.
    static std::vector<Ref<Skill>> GetSkillsGainedBy(const HeroTier& tier, int later);
    static std::vector<Ref<Skill>> GetSkillsUnlockedAtNextTier(const HeroTier& tier);

    static float GetAmountAtLevel(const HeroTierLevelAttribute& grant, int level);
    /// What the filled slots grant, by attribute name. A name comes once for each slot that grants it.
    static std::vector<KeyValue<std::string, Ref<HeroTierRelicSlotAttribute>>> GetRelicGrants(const HeroTier& tier,
                                                                                              int relicsFilled);
};

} // namespace Pellory
