#pragma once

#include "runtime/fields_fwd.h"
#include "runtime/ref.h"

#include <optional>
#include <vector>

namespace Pellory {

struct Reward;

/// One chest that the player holds.
struct UserClanChest : Object {
    int64_t instanceId = 0;
    int clanChestId = 0;
    int64_t receiveDate = 0;
    /// Its sender.
    std::optional<std::string> thanksUsername;
    std::optional<int64_t> expiredDate;
    /// Opened.
    bool collected = false;
    /// What opening it paid.
    std::vector<Ref<Reward>> rewards;

    Ref<UserClanChest> Clone() const { return New<UserClanChest>(*this); }

    static void Describe(Fields<UserClanChest>& fields);
};

/// A chest as a chat announcement carries it. The message takes no part in equality.
struct UserClanChestShallow : Object {
    int clanChestId = 0;
    int64_t receiveDate = 0;
    std::optional<std::string> thanksUsername;
    std::string message;

    bool Equals(const Object& other) const override;
    int32_t GetHashCode() const override;

    static void Describe(Fields<UserClanChestShallow>& fields);
};

/// The group's loyalty progress as the player sees it.
struct ClanChestRewardStats : Object {
    int groupId = 0;
    int level = 0;
    int64_t experience = 0;
    int64_t levelExperienceStart = 0;
    /// None at the top level.
    std::optional<int64_t> levelExperienceEnd;
    /// Gathered towards the next loyalty gift.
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
