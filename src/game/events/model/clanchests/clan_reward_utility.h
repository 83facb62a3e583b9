#pragma once

#include "game/common/records/reward.h"
#include "game/events/records/clan_chest.h"
#include "game/events/records/user_clan_chest.h"

namespace Pellory {

class UserClanChestExtension {
public:
    /// Returns the definition of the chest, or null if the tables lack it.
    static Ref<ClanChest> GetClanChest(const UserClanChest& chest);
};

class ClanChestExtension {
public:
    /// Returns the chest's group, or null if the tables lack it.
    static Ref<ClanChestGroup> GetClanChestGroup(const ClanChest& chest);
};

/// Compares chests for `Sort`: newer chests come first, and expired ones last. Chests of the same time are sorted by
/// chest id and instance id.
struct UserClanChestComparer {
    std::strong_ordering operator()(const Ref<UserClanChest>& a, const Ref<UserClanChest>& b) const;
};

class ClanRewardUtility {
public:
    static Reward::Detail GetLoyaltyGiftLevelPointDetail();
    static Reward::Detail GetLoyaltyGiftRewardPointDetail();

    /// Returns the instance ids of the player's chests that match a chest in a chat message. Several chests can match,
    /// because the message doesn't contain the instance id.
    static std::vector<int64_t> GetChestInstanceIds(const UserClanChestShallow& chestInMessage);
};

class ClanRewardStoreUtility {
public:
    /// Returns the player's unopened loyalty gifts, the newest first and expired ones last. They are only sorted again
    /// when the player's chests change, so a gift that has expired since then isn't at the end yet.
    static const std::vector<Ref<UserClanChest>>& UnopenedLoyaltyGifts();
};

} // namespace Pellory
