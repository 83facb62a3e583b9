#pragma once

#include "game/common/records/reward_type.h"
#include "game/equipment/records/equipment_types.h"
#include "runtime/fields_fwd.h"
#include "runtime/ref.h"

#include <array>

namespace Pellory {

struct Reward;

struct EquipmentXPCurveItem : SharedRecord {
    /// The total experience that a piece of furniture needs to reach the level, tier or rarity that is the key of this
    /// row.
    int64_t xpRequired = 0;
    bool active = false;

    static void Describe(Fields<EquipmentXPCurveItem>& fields);
};

/// One step by which a track is raised. The row's key is the new value of the track. The step is only possible if the
/// three tracks have at least the values `minA`, `minB` and `minC`.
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
    /// An upgrade requires a minimum value of each track. The tracks are checked in this order.
    static constexpr std::array GATING_PROGRESSION_TYPES{EquipmentProgressionType::A, EquipmentProgressionType::B,
                                                         EquipmentProgressionType::C};

    static int GetMinProgression(const EquipmentUpgradeTrackItem& step, EquipmentProgressionType track);
};

/// One part of the cost of raising a track to `progressionLevel`.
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

/// Used if the costs of raising a track depend on a second track, too; see `Equipment`. There is one such record for
/// each value of the second track, which is `progressionLevel`. It contains the id of the one-dimensional curve with
/// the costs.
struct EquipmentUpgradeCost2DCurve : SharedRecord {
    std::string curveId;
    int progressionLevel = 0;
    std::string upgradeCost1dCurveId;
    bool active = false;

    static void Describe(Fields<EquipmentUpgradeCost2DCurve>& fields);
};

} // namespace Pellory
