#pragma once

#include "game/realm/records/resource_gathering.h"

namespace Pellory {

struct RewardDumpingLoot : Reward {};

struct RewardDumpingHero : ActivityHero {
    int64_t dumpingInstanceId = 0;

    static void Describe(Fields<RewardDumpingHero>& fields);
};

/// The report about one march that brought a resource to a fund.
struct RewardDumping : ActivityModel {
    std::optional<int64_t> instanceId;
    std::optional<int> ownerId;
    std::string ownerName;
    std::optional<int> ownerGroupId;
    std::string ownerGroupName;
    int x = 0;
    int y = 0;
    std::optional<int> rewardDumpId;
    std::optional<uint64_t> originalAmount;
    uint64_t amountSent = 0;
    uint64_t amountDumped = 0;
    uint64_t amountReturned = 0;
    std::optional<RewardType> rewardType;
    std::optional<int> rewardId;
    std::optional<int64_t> resultDumpingInstanceId;
    std::optional<int64_t> startTime;
    std::optional<int64_t> endTime;
    std::optional<int64_t> lastUpdateTime;
    bool collected = false;
    std::vector<Ref<RewardDumpingLoot>> rewards;
    bool viewed = false;

    RewardType GetRewardType() const { return rewardType.value_or(RewardType::NONE); }
    std::optional<DateTime> EndTime() const;

    /// Whether the march has finished at the fund. True from the end time on, even if the server hasn't sent
    /// `completed` yet.
    bool IsEnded() const override;
    /// Whether the march was successful. Also true if it was recalled.
    bool IsSuccess() const override;

    std::string ToString() const override;
    static void Describe(Fields<RewardDumping>& fields);
};

struct RewardDumpingsPacket : Object {
    Dictionary<int64_t, Ref<RewardDumping>> rewardDumpings;

    static void Describe(Fields<RewardDumpingsPacket>& fields);
};

} // namespace Pellory
