#pragma once

#include "game/common/records/reward_type.h"
#include "game/inventory/records/counter_unit.h"
#include "net/remote_callbacks.h"
#include "runtime/dictionary.h"

namespace Pellory {

struct GroupCounterUnit;
struct UserCounterUnit;

/// What follows from an item's catalogue record, and the ways to use and to buy it.
class CounterUnitExtension {
public:
    /// What using an item of each type grants.
    static const Dictionary<CounterUnit::Type, RewardType> REWARD_GRANT_MAPPING;

    static int GetTeleportTypeOrDefault(const CounterUnit& unit);
    static int GetTeleportTargetTypeOrDefault(const CounterUnit& unit);
    static float GetSafeValue(const CounterUnit& unit) { return unit.value.value_or(0); }
    static int64_t GetUserOwnedCount(const CounterUnit& unit);
    static float GetSafeUserOwnedValue(const CounterUnit& unit);

    /// Whether it can be used straight from the inventory.
    static bool CanUse(const CounterUnit& unit);
    static bool CanUseMulti(const CounterUnit& unit);
    /// True for a shield while the player's city cannot take one.
    static bool IsUseDisabled(const CounterUnit& unit);

    static bool IsTokenGrantingReward(const CounterUnit& unit, RewardType rewardType, int rewardId);
    static bool CanSpeedupAllTimerTypes(const CounterUnit& unit);
    static bool CanSpeedupTimerType(const CounterUnit& unit, TimerType timerType);

    /// Hands the use to the controller of the item's type; one of the callbacks always runs. The context of a
    /// speed-up token is the timer's tracker.
    static void Consume(const CounterUnit& unit, int64_t amount, const Ref<Object>& context = nullptr,
                        RemoteSuccessCallback<> success = {}, RemoteFailureCallback<> failure = {});
    /// With points.
    static void Buy(const CounterUnit& unit, int amount, RemoteSuccessCallback<> success = {},
                    RemoteFailureCallback<> failure = {});
};

class UserCounterUnitExtension {
public:
    /// Null when the tables lack it.
    static Ref<CounterUnit> GetUnit(const UserCounterUnit& holding);
};

class GroupCounterUnitExtension {
public:
    /// Null when the tables lack it.
    static Ref<CounterUnit> GetUnit(const GroupCounterUnit& holding);
};

/// The order of items in lists: by sort type, then id.
struct CounterUnitSortComparer {
    bool inverted = false;

    int operator()(const Ref<CounterUnit>& a, const Ref<CounterUnit>& b) const;
};

/// Holdings in the order of their items. Those that the tables lack come last.
struct UserCounterUnitSortComparer {
    bool inverted = false;

    int operator()(const Ref<UserCounterUnit>& a, const Ref<UserCounterUnit>& b) const;
};

} // namespace Pellory
