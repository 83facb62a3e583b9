#pragma once

#include "game/common/records/reward_type.h"
#include "runtime/fields_fwd.h"
#include "runtime/value.h"

#include <optional>
#include <vector>

namespace Pellory {

/// The catalogue record of one hero type.
struct Hero : SharedRecord {
    int heroType = 0;
    /// Seconds per 10,000 heal points, before attributes.
    int heroHealTime = 0;
    /// Empty when healing costs nothing.
    std::string heroHealCostId;
    std::string equipmentSlotGroupId;
    int rarity = 0;
    /// The catalogue's own. Most screens show `HeroExtension::GetName`.
    std::string name;
    std::string description;
    std::string shortDescription;
    bool active = false;
    std::optional<int64_t> activeEndDate;
    std::optional<int64_t> activeStartDate;
    std::vector<std::string> tags;
    ValueDictionary style;

    static void Describe(Fields<Hero>& fields);
};

struct HeroHealCost : SharedRecord {
    RewardType rewardType{};
    int64_t rewardId = 0;
    /// Per 10,000 heal points.
    int64_t amount = 0;
    bool active = false;

    static void Describe(Fields<HeroHealCost>& fields);
};

} // namespace Pellory
