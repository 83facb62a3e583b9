#pragma once

#include "game/inventory/model/counter_unit.h"
#include "game/services/model/reward_type.h"
#include "runtime/dictionary.h"

namespace Pellory {

/// What follows from an item's catalogue record.
class CounterUnitExtension {
public:
    /// What using an item of each type grants.
    static const Dictionary<CounterUnit::Type, RewardType> REWARD_GRANT_MAPPING;

    static int GetTeleportTypeOrDefault(const CounterUnit& unit);
    static int GetTeleportTargetTypeOrDefault(const CounterUnit& unit);
    static float GetSafeValue(const CounterUnit& unit) { return unit.value.value_or(0); }

    /// Whether it can be used straight from the inventory.
    static bool CanUse(const CounterUnit& unit);
    static bool CanUseMulti(const CounterUnit& unit);

    static bool IsTokenGrantingReward(const CounterUnit& unit, RewardType rewardType, int rewardId);
    static bool CanSpeedupAllTimerTypes(const CounterUnit& unit);
    static bool CanSpeedupTimerType(const CounterUnit& unit, TimerType timerType);
};

/// The order of items in lists: by sort type, then id.
struct CounterUnitSortComparer {
    bool inverted = false;

    int operator()(const Ref<CounterUnit>& a, const Ref<CounterUnit>& b) const;
};

} // namespace Pellory
