#pragma once

#include "game/inventory/records/counter_unit.h"
#include "game/realm/records/world.h"

namespace Pellory {

/// Checks whether the player can move to another world, before the client asks the server for this.
class TransferRules {
public:
    using ItemRef = Ref<RealmTransferCounterUnit>;

    static constexpr int LIVING_ROOM_ID = 1;

    /// Returns the number that the player sees as "Your Status". A world can have an upper limit for it.
    static double HousePoints();
    static std::optional<int> LivingRoomLevel();

    /// Whether the player can use the item to move to that world. Also true if `item` is null.
    static bool CanTravelToShard(const Shard& shard, const ItemRef& item);

    // The player can only move to another world if several rules are met. Each of the next five functions checks one of
    // them. `item` is the item that pays for the move. It can allow exceptions to the rules, and decides how long the
    // player must wait after the last move.

    static bool IsMarchRequirementMet();
    static bool IsCrewRequirementMet(const ItemRef& item);
    static bool AreMightRequirementsMet(const Shard& shard, const ItemRef& item);
    static bool IsCooldownRequirementMet(const ItemRef& item) { return CooldownLeft(item) <= 0; }
    static bool IsItemRequirementMet(const ItemRef& item);
    static bool AreAllRequirementsMet(const Shard& shard, const ItemRef& item);

    static bool IsMaxHousePointMet(const Shard& shard);
    static bool IsMaxLivingRoomLevelMet(const Shard& shard);
    /// Returns the seconds until the player can move to another world again. The result is 0 or negative if they can
    /// move now. How long they must wait depends on the item that pays for the move.
    static double CooldownLeft(const ItemRef& item);
};

} // namespace Pellory
