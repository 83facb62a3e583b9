#pragma once

#include "game/inventory/records/counter_unit.h"
#include "game/realm/records/world.h"

namespace Pellory {

/// Whether the player may move to another city. The server checks the same.
class TransferRules {
public:
    using Item = Ref<RealmTransferCounterUnit>;

    static constexpr int LIVING_ROOM_ID = 1;

    /// The player's influence, as cities limit it.
    static double HousePoints();
    static std::optional<int> LivingRoomLevel();

    /// Whether the item leads to that city at all.
    static bool CanTravelToShard(const Shard& shard, const Item& item);

    // The rules, in the order in which the player is told of them. Without an item, those that depend on it are strict.

    static bool IsMarchRequirementMet();
    static bool IsCrewRequirementMet(const Item& item);
    static bool AreMightRequirementsMet(const Shard& shard, const Item& item);
    static bool IsCooldownRequirementMet(const Item& item) { return CooldownLeft(item) <= 0; }
    static bool IsItemRequirementMet(const Item& item);
    static bool AreAllMet(const Shard& shard, const Item& item);

    static bool IsMaxHousePointMet(const Shard& shard);
    static bool IsMaxLivingRoomLevelMet(const Shard& shard);
    /// In seconds.
    static double CooldownLeft(const Item& item);
};

} // namespace Pellory
