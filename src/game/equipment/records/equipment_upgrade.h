#pragma once

#include "game/common/records/reward_type.h"
#include "game/equipment/records/equipment_types.h"
#include "runtime/fields_fwd.h"
#include "runtime/ref.h"

#include <array>

namespace Pellory {

struct Reward;

struct EquipmentXPCurveItem : SharedRecord {
    /// The total experience at which the track reaches this row's value.
    int64_t xpRequired = 0;
    bool active = false;

    static void Describe(Fields<EquipmentXPCurveItem>& fields);
};

/// The step that raises a track to one value, with the least that each track must have first.
struct EquipmentUpgradeTrackItem : SharedRecord {
    int costTime = 0;
    int minA = 0;
    int minB = 0;
    int minC = 0;
    int successChance = 0;
    bool active = false;

    static void Describe(Fields<EquipmentUpgradeTrackItem>& fields);
};

class EquipmentUpgradeTrackItemExtension {
public:
    /// The order in which a step's minimums are tested.
    static constexpr std::array GATING_PROGRESSION_TYPES{EquipmentProgressionType::A, EquipmentProgressionType::B,
                                                         EquipmentProgressionType::C};

    static int GetMinProgression(const EquipmentUpgradeTrackItem& step, EquipmentProgressionType track);
};

/// One part of the price of raising a track to `progressionLevel`.
struct EquipmentUpgradeCost1DCurve : SharedRecord {
    std::string curveId;
    int progressionLevel = 0;
    RewardType rewardType{};
    int rewardId = 0;
    uint64_t amount = 0;
    bool consumeOnFailure = false;
    bool active = false;

    static void Describe(Fields<EquipmentUpgradeCost1DCurve>& fields);
};

class EquipmentUpgradeCost1DCurveExtension {
public:
    static Ref<Reward> GetCost(const EquipmentUpgradeCost1DCurve& row);
};

/// Names the cost curve that applies at one value of the determinant track.
struct EquipmentUpgradeCost2DCurve : SharedRecord {
    std::string curveId;
    int progressionLevel = 0;
    std::string upgradeCost1dCurveId;
    bool active = false;

    static void Describe(Fields<EquipmentUpgradeCost2DCurve>& fields);
};

} // namespace Pellory
