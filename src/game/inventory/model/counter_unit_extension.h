#pragma once

#include "game/common/records/reward_type.h"
#include "game/inventory/records/counter_unit.h"
#include "net/remote_callbacks.h"
#include "runtime/dictionary.h"

namespace Pellory {

struct GroupCounterUnit;
struct UserCounterUnit;

/// Returns properties of an item from its record in the tables. Also uses and buys items.
class CounterUnitExtension {
public:
    /// Maps the type of an item to the type of the reward that the player gets by using it. Contains only items that
    /// grant resources or energy.
    static const Dictionary<CounterUnit::Type, RewardType> REWARD_GRANT_MAPPING;

    static int GetTeleportTypeOrDefault(const CounterUnit& unit);
    static int GetTeleportTargetTypeOrDefault(const CounterUnit& unit);
    static float GetSafeValue(const CounterUnit& unit) { return unit.value.value_or(0); }
    static int64_t GetUserOwnedCount(const CounterUnit& unit);
    static float GetSafeUserOwnedValue(const CounterUnit& unit);

    /// Whether the inventory shows a button to use the item.
    static bool CanUse(const CounterUnit& unit);
    static bool CanUseMulti(const CounterUnit& unit);
    /// Whether the item can't be used at the moment. Returns true for a shield while the player's home has no site in
    /// the city, because there is nothing to protect then.
    static bool IsUseDisabled(const CounterUnit& unit);

    static bool IsTokenGrantingReward(const CounterUnit& unit, RewardType rewardType, int rewardId);
    static bool CanSpeedupAllTimerTypes(const CounterUnit& unit);
    static bool CanSpeedupTimerType(const CounterUnit& unit, TimerType timerType);

    /// Uses the items. For a speed-up token, `context` must be the timer's tracker. If the player is asked whether to
    /// replace an active shield, and declines, neither callback runs.
    static void Consume(const CounterUnit& unit, int64_t amount, const Ref<Object>& context = nullptr,
                        RemoteSuccessCallback<> success = {}, RemoteFailureCallback<> failure = {});
    /// Buys the item with points.
    static void Buy(const CounterUnit& unit, int amount, RemoteSuccessCallback<> success = {},
                    RemoteFailureCallback<> failure = {});
};

class UserCounterUnitExtension {
public:
    /// Returns the item's record, or null if the tables lack it.
    static Ref<CounterUnit> GetUnit(const UserCounterUnit& holding);
};

class GroupCounterUnitExtension {
public:
    /// Returns the item's record, or null if the tables lack it.
    static Ref<CounterUnit> GetUnit(const GroupCounterUnit& holding);
};

/// Compares items by sort type, then by id. Lists show items in this order.
struct CounterUnitSortComparer {
    bool inverted = false;

    int operator()(const Ref<CounterUnit>& a, const Ref<CounterUnit>& b) const;
};

/// Compares the player's items in the same way as `CounterUnitSortComparer`. Items that the tables lack come last.
struct UserCounterUnitSortComparer {
    bool inverted = false;

    int operator()(const Ref<UserCounterUnit>& a, const Ref<UserCounterUnit>& b) const;
};

} // namespace Pellory
