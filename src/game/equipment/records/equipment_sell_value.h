#pragma once

#include "game/common/records/reward_type.h"
#include "runtime/fields_fwd.h"
#include "runtime/ref.h"

#include <vector>

namespace Pellory {

struct RewardDescription;

/// One reward for selling a piece. If `rewardType` is `RewardType::ROLL`, the reward is chosen at random from
/// `rewardDescriptions`.
struct EquipmentSellValue1DCurve : SharedRecord {
    std::string curveId;
    int progressionLevel = 0;
    RewardType rewardType{};
    int rewardId = 0;
    uint64_t amount = 0;
    std::vector<Ref<RewardDescription>> rewardDescriptions;
    bool active = false;

    static void Describe(Fields<EquipmentSellValue1DCurve>& fields);
};

/// Used if the rewards for selling a piece depend on two of its tracks; see `Equipment`. There is one such record for
/// each value of the second track, which is `progressionLevel`. It contains the id of the one-dimensional curve with
/// the rewards.
struct EquipmentSellValue2DCurve : SharedRecord {
    std::string curveId;
    int progressionLevel = 0;
    std::string sellValue1dCurveId;
    bool active = false;

    static void Describe(Fields<EquipmentSellValue2DCurve>& fields);
};

} // namespace Pellory
