#pragma once

#include "game/inventory/records/resource.h"
#include "runtime/dictionary.h"

namespace Pellory {

struct HeroTier;
struct HeroTierLevelAttribute;
struct HeroTierRelicSlotAttribute;
struct Skill;

/// Values derived from a tier's record in the tables.
class HeroTierExtension {
public:
    static Ref<HeroTier> GetHeroTier(int heroType, int heroTier);

    /// How much of one resource it costs to reach the tier.
    static int GetResourceCost(const HeroTier& tier, ResourceInfo::Type type);
    /// The highest active rank that a hero can reach at this tier, or 0. Ranks that require no tier are ignored.
    static int GetMaxRank(int heroType, int heroTier);

    /// The active skills of the tier.
    static std::vector<Ref<Skill>> GetSkills(int heroType, int heroTier);
    static std::vector<Ref<Skill>> GetSkills(const HeroTier& tier);
    /// The skills of `laterTier` that `tier` does not have.
    static std::vector<Ref<Skill>> GetSkillsGainedUntil(const HeroTier& tier, int laterTier);
    static std::vector<Ref<Skill>> GetSkillsUnlockedAtNextTier(const HeroTier& tier);

    static float GetAmountAtLevel(const HeroTierLevelAttribute& grant, int level);
    /// Returns the names and values of the attributes that the filled relic slots grant. If several slots grant an
    /// attribute, its name is repeated.
    static std::vector<KeyValue<std::string, Ref<HeroTierRelicSlotAttribute>>> GetRelicGrants(const HeroTier& tier,
                                                                                              int filledSlotBits);
};

} // namespace Pellory
