#pragma once

#include "game/common/records/reward_type.h"
#include "runtime/fields_fwd.h"
#include "runtime/ref.h"

#include <vector>

namespace Pellory {

struct RewardDescription;

/// One part of what selling a piece pays: a fixed reward or, for a roll, `rewardDescriptions`.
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

/// Names the sell curve that applies at one value of the determinant track.
struct EquipmentSellValue2DCurve : SharedRecord {
    std::string curveId;
    int progressionLevel = 0;
    std::string sellValue1dCurveId;
    bool active = false;

    static void Describe(Fields<EquipmentSellValue2DCurve>& fields);
};

} // namespace Pellory
