#pragma once

#include "game/common/records/reward.h"
#include "game/events/records/clan_chest.h"
#include "game/events/records/user_clan_chest.h"

namespace Pellory {

class UserClanChestExtension {
public:
    /// Null when the tables lack it.
    static Ref<ClanChest> GetClanChest(const UserClanChest& chest);
};

class ClanChestExtension {
public:
    /// Null when the tables lack it.
    static Ref<ClanChestGroup> GetClanChestGroup(const ClanChest& chest);
};

/// For `Sort`: the expired last; then the newest first, then by chest id and instance id.
struct UserClanChestComparer {
    std::strong_ordering operator()(const Ref<UserClanChest>& a, const Ref<UserClanChest>& b) const;
};

class ClanRewardUtility {
public:
    static Reward::Detail GetLoyaltyGiftLevelPointDetail();
    static Reward::Detail GetLoyaltyGiftRewardPointDetail();

    /// The held chests that a chat announcement may stand for.
    static std::vector<int64_t> GetChestInstanceIds(const UserClanChestShallow& announced);
};

class ClanRewardStoreUtility {
public:
    /// In the order of `UserClanChestComparer` when the chests last changed.
    static const std::vector<Ref<UserClanChest>>& UnopenedLoyaltyGifts();
};

} // namespace Pellory
