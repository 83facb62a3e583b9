#pragma once

#include "runtime/fields_fwd.h"
#include "runtime/ref.h"

#include <optional>
#include <vector>

namespace Pellory {

struct Reward;

/// A crew chest that the player has received.
struct UserClanChest : Object {
    int64_t instanceId = 0;
    int clanChestId = 0;
    int64_t receiveDate = 0;
    /// The name of the player who has sent the chest.
    std::optional<std::string> thanksUsername;
    std::optional<int64_t> expiredDate;
    /// Whether the chest has been opened.
    bool collected = false;
    /// The rewards that the player received by opening the chest.
    std::vector<Ref<Reward>> rewards;

    Ref<UserClanChest> Clone() const { return New<UserClanChest>(*this); }

    static void Describe(Fields<UserClanChest>& fields);
};

/// The data about a crew chest in a chat message. `Equals` ignores `message`.
struct UserClanChestShallow : Object {
    int clanChestId = 0;
    int64_t receiveDate = 0;
    std::optional<std::string> thanksUsername;
    std::string message;

    bool Equals(const Object& other) const override;
    int32_t GetHashCode() const override;

    static void Describe(Fields<UserClanChestShallow>& fields);
};

/// The loyalty level of a crew, and the keys that the player has collected.
struct ClanChestRewardStats : Object {
    int groupId = 0;
    int level = 0;
    int64_t experience = 0;
    int64_t levelExperienceStart = 0;
    /// The experience at which the crew reaches the next loyalty level. Empty if the crew is at the highest level.
    std::optional<int64_t> levelExperienceEnd;
    /// How many keys the player has collected towards the next loyalty gift.
    int keys = 0;
    std::string displayedAsset;

    static void Describe(Fields<ClanChestRewardStats>& fields);
};

class ClanChestRewardStatsExtension {
public:
    static std::string GetActiveDisplayedAsset(const ClanChestRewardStats& stats);
    static std::string GetInactiveDisplayedAsset(const ClanChestRewardStats& stats);
};

struct ClanChestPacket : Object {
    Ref<ClanChestRewardStats> userClanChestRewardStats;

    static void Describe(Fields<ClanChestPacket>& fields);
};

} // namespace Pellory
