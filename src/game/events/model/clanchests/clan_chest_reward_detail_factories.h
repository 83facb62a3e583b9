#pragma once

#include "game/common/rewards/reward_detail_factory.h"

namespace Pellory {

/// Base of the factories for the three kinds of rewards that belong to crew chests.
class AbstractClanChestRewardDetailFactory : public AbstractRewardDetailFactory {
public:
    std::optional<float> GetValue(int) const override { return 0; }
    int64_t GetOwnedCap(int, int) const override { return -1; }
};

/// Describes the keys that players can receive as a reward. Players who have collected enough keys receive a loyalty
/// gift, which is a special crew chest. In widget data, the keys are called "reward points".
class ClanChestKeyRewardDetailFactory : public AbstractClanChestRewardDetailFactory {
public:
    static constexpr RewardType CLAN_CHEST_KEY_REWARD_TYPE = RewardType::CLAN_CHEST_KEYS;
    static constexpr int CLAN_CHEST_KEY_REWARD_ID = 1;
    static constexpr int CLAN_CHEST_KEY_SORT_GROUP = 6;

    std::optional<Reward::Detail> GetDetail(int) const override;
    RewardSortKey GetSortKey(int) const override { return {CLAN_CHEST_KEY_SORT_GROUP, INT32_MAX}; }
    int64_t GetOwnedAmount(int, int) const override;
};

/// Describes the experience that raises the crew's loyalty level. In widget data, it is called "level points".
class ClanChestExperienceRewardDetailFactory : public AbstractClanChestRewardDetailFactory {
public:
    static constexpr RewardType CLAN_CHEST_EXPERIENCE_REWARD_TYPE = RewardType::CLAN_CHEST_EXPERIENCE;
    static constexpr int CLAN_CHEST_EXPERIENCE_REWARD_ID = 1;
    static constexpr int CLAN_CHEST_EXPERIENCE_SORT_GROUP = 7;

    std::optional<Reward::Detail> GetDetail(int) const override;
    RewardSortKey GetSortKey(int) const override { return {CLAN_CHEST_EXPERIENCE_SORT_GROUP, INT32_MAX}; }
    int64_t GetOwnedAmount(int, int) const override;
};

/// Describes rewards that are crew chests. The reward id is the id of a `ClanChest`. Screens only show rewards of the
/// type `CLAN_CHEST`. The two other types give chests to the player's crewmates.
class ClanChestRewardDetailFactory : public AbstractClanChestRewardDetailFactory {
public:
    static constexpr int CLAN_CHEST_SORT_GROUP = 8;

    explicit ClanChestRewardDetailFactory(RewardType rewardType) : rewardType(rewardType) {}

    bool ShouldDisplayReward(int) const override { return rewardType == RewardType::CLAN_CHEST; }
    std::optional<Reward::Detail> GetDetail(int chestId) const override;
    RewardSortKey GetSortKey(int chestId) const override;
    std::optional<int> GetRarity(int chestId, const ICloneableRewardInfo*) const override;
    /// Returns how many chests of this kind the player hasn't opened yet.
    int64_t GetOwnedAmount(int chestId, int) const override;

private:
    RewardType rewardType;
};

} // namespace Pellory
