#pragma once

#include "game/common/records/reward_type.h"
#include "runtime/fields_fwd.h"
#include "runtime/value.h"

#include <optional>
#include <vector>

namespace Pellory {

/// One hero type, as the configuration tables define it.
struct Hero : SharedRecord {
    int heroType = 0;
    /// How many seconds it takes to heal 10,000 health points, before attributes are applied.
    int heroHealTime = 0;
    /// Empty when healing costs nothing.
    std::string heroHealCostId;
    std::string equipmentSlotGroupId;
    int rarity = 0;
    /// The name of the hero type. Most screens show `HeroExtension::GetName` instead.
    std::string name;
    std::string description;
    std::string shortDescription;
    bool active = false;
    std::optional<int64_t> activeEndDate;
    std::optional<int64_t> activeStartDate;
    std::vector<std::string> tags;
    SharedDictionary style;

    static void Describe(Fields<Hero>& fields);
};

struct HeroHealCost : SharedRecord {
    RewardType rewardType{};
    int64_t rewardId = 0;
    /// The cost of healing 10,000 health points.
    int64_t amount = 0;
    bool active = false;

    static void Describe(Fields<HeroHealCost>& fields);
};

} // namespace Pellory
