#pragma once

#include "game/common/records/reward_type.h"
#include "runtime/dictionary.h"
#include "runtime/fields_fwd.h"

#include <optional>
#include <vector>

namespace Pellory {

/// Something that the player must pay for a tier, such as an item. The costs in resources are in `HeroTier` itself.
struct HeroTierCost : SharedRecord {
    RewardType rewardType{};
    int rewardId = 0;
    int amount = 0;

    static void Describe(Fields<HeroTierCost>& fields);
};

/// An attribute that a tier grants: `addition`, plus the curve's value at the hero's level.
struct HeroTierLevelAttribute : SharedRecord {
    std::string attribute;
    std::optional<int> attributeCurveId;
    float addition = 0;
    /// Whether the attribute applies to the player as a whole instead of this hero only.
    bool isGlobal = false;

    static void Describe(Fields<HeroTierLevelAttribute>& fields);
};

struct HeroTierStat : SharedRecord {
    int heroType = 0;
    int heroTier = 0;
    std::string stat;
    int value = 0;

    static void Describe(Fields<HeroTierStat>& fields);
};

struct HeroTierRelicSlotAttribute : SharedRecord {
    std::string attribute;
    float value = 0;
    bool isGlobal = false;

    static void Describe(Fields<HeroTierRelicSlotAttribute>& fields);
};

struct HeroTierRelicSlot : SharedRecord {
    /// From 1 to 31.
    int slotId = 0;
    int relicId = 0;
    float levelRequired = 0;
    Dictionary<std::string, Ref<HeroTierRelicSlotAttribute>> relicAttributes;

    /// Whether the relic slot is filled. `relicsFilled` has one bit for each slot, and slot 1 is the lowest bit.
    static bool IsFilled(int slotId, int relicsFilled) {
        return slotId >= 1 && slotId <= 31 && (relicsFilled & (1 << (slotId - 1))) != 0;
    }

    /// Maps the name of each of the `relicAttributes` to its value.
    Dictionary<std::string, float> SimpleAttributes() const;

    static void Describe(Fields<HeroTierRelicSlot>& fields);
};

/// One tier of a hero type. The costs and `levelRequired` are those of reaching it.
struct HeroTier : SharedRecord {
    int heroType = 0;
    int heroTier = 0;
    int heroGroupId = 0;
    std::string name;
    std::string tagline;
    std::string taglineBannerAsset;
    int biome = 0;
    std::string displayedAsset;
    std::string primaryAbilityDescription;
    std::string primaryAbilityDisplayedAsset;
    std::string secondaryAbilityDescription;
    std::string secondaryAbilityDisplayedAsset;
    std::string avatarAsset;
    int levelCurveId = 0;
    int maxLevel = 0;
    /// In seconds. If this is 0, the hero gains the tier at once.
    int costTime = 0;
    int costRes1 = 0;
    int costRes2 = 0;
    int costRes3 = 0;
    int costRes4 = 0;
    int costPoints = 0;
    bool active = false;
    int levelRequired = 0;
    Dictionary<std::string, Ref<HeroTierLevelAttribute>> attributeCurves;
    Dictionary<int, Ref<HeroTierRelicSlot>> relicSlots;
    Dictionary<std::string, Ref<HeroTierStat>> tierStats;
    std::vector<Ref<HeroTierCost>> tierCosts;

    static void Describe(Fields<HeroTier>& fields);
};

} // namespace Pellory
