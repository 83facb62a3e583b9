#pragma once

#include "game/common/records/reward.h"
#include "game/realm/records/activity_model.h"
#include "runtime/date_time.h"

namespace Pellory {

NAMED_ENUM(LootDropType, NORMAL, BONUS, ALLY_BONUS, RELIC_ALLY_BONUS, ATTRIBUTE_BONUS, RELIC_ATTRIBUTE_BONUS);

/// The name with which one kind of loot is shown.
struct LootDrop : Object {
    LootDropType dropType = LootDropType::NORMAL;
    std::string dropName;

    static void Describe(Fields<LootDrop>& fields);
};

struct ResourceGatheringLoot : Reward {
    int64_t amountNotCollected = 0;
    LootDropType dropType = LootDropType::NORMAL;

    using Reward::Reward;

    static void Describe(Fields<ResourceGatheringLoot>& fields);
};

/// A hero who took part in an activity, with their experience before and after it.
struct ActivityHero : Object {
    int gameId = 0;
    int heroType = 0;
    int heroTier = 0;
    int heroRank = 0;
    int level = 0;
    int experienceBefore = 0;
    int experienceAfter = 0;
    bool active = false;

    static void Describe(Fields<ActivityHero>& fields);
};

struct ResourceGatheringHero : ActivityHero {
    int64_t gatheringInstanceId = 0;

    static void Describe(Fields<ResourceGatheringHero>& fields);
};

/// The report about one march that gathered a resource at a job.
struct ResourceGathering : ActivityModel {
    int64_t instanceId = 0;
    int resNodeId = 0;
    std::string ownerName;
    std::string ownerGroupName;
    RewardType rewardType = RewardType::ROLL;
    int rewardId = 0;
    int x = 0;
    int y = 0;
    int z = 0;
    std::optional<int64_t> resultGatheringInstanceId;
    int64_t originalAmount = 0;
    int64_t amountGathered = 0;
    float gatheringRate = 0;
    int64_t endTime = 0;
    std::optional<int64_t> lastCombatInstanceId;
    int64_t lastUpdateTime = 0;
    bool resolved = false;
    bool collected = false;
    Dictionary<int, Ref<ResourceGatheringHero>> heroes;
    std::vector<Ref<ResourceGatheringLoot>> rewards;
    bool viewed = false;

    bool IsEnded() const override { return resolved; }
    /// Whether the gathering was successful. Also true if it was recalled or cancelled.
    bool IsSuccess() const override;
    DateTime EndDateTime() const { return DateTime::FromUnixSeconds(endTime); }

    /// Returns the gathered amount as a reward, without any other loot.
    Ref<Reward> ToReward() const;
    /// Returns the loot that the hero found in addition to the gathered amount, such as bonuses.
    std::vector<Ref<ResourceGatheringLoot>> DroppedRewards() const;

    static void Describe(Fields<ResourceGathering>& fields);
};

struct ResourceGatheringsPacket : Object {
    Dictionary<int64_t, Ref<ResourceGathering>> resourceGatherings;

    static void Describe(Fields<ResourceGatheringsPacket>& fields);
};

} // namespace Pellory
