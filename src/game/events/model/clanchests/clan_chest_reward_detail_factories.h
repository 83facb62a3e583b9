#pragma once

#include "game/common/rewards/reward_detail_factory.h"

namespace Pellory {

/// What the three kinds of reward around chests have in common: there is no limit to them.
class AbstractClanChestRewardDetailFactory : public AbstractRewardDetailFactory {
public:
    std::optional<float> GetValue(int) const override { return 0; }
    int64_t GetOwnedCap(int, int) const override { return -1; }
};

/// The keys of the next loyalty gift, which the screens call reward points.
class ClanChestKeyRewardDetailFactory : public AbstractClanChestRewardDetailFactory {
public:
    static constexpr RewardType CLAN_CHEST_KEY_REWARD_TYPE = RewardType::CLAN_CHEST_KEYS;
    static constexpr int CLAN_CHEST_KEY_REWARD_ID = 1;
    static constexpr int CLAN_CHEST_KEY_SORT_GROUP = 6;

    std::optional<Reward::Detail> GetDetail(int) const override;
    RewardSortKey GetSortKey(int) const override { return {CLAN_CHEST_KEY_SORT_GROUP, INT32_MAX}; }
    int64_t GetOwnedAmount(int, int) const override;
};

/// What raises the loyalty level; the screens call it level points.
class ClanChestExperienceRewardDetailFactory : public AbstractClanChestRewardDetailFactory {
public:
    static constexpr RewardType CLAN_CHEST_EXPERIENCE_REWARD_TYPE = RewardType::CLAN_CHEST_EXPERIENCE;
    static constexpr int CLAN_CHEST_EXPERIENCE_REWARD_ID = 1;
    static constexpr int CLAN_CHEST_EXPERIENCE_SORT_GROUP = 7;

    std::optional<Reward::Detail> GetDetail(int) const override;
    RewardSortKey GetSortKey(int) const override { return {CLAN_CHEST_EXPERIENCE_SORT_GROUP, INT32_MAX}; }
    int64_t GetOwnedAmount(int, int) const override;
};

/// Chests, by the ids of their definitions. Those that others get, too, are not shown among the player's rewards.
class ClanChestRewardDetailFactory : public AbstractClanChestRewardDetailFactory {
public:
    static constexpr int CLAN_CHEST_SORT_GROUP = 8;

    explicit ClanChestRewardDetailFactory(RewardType rewardType) : rewardType(rewardType) {}

    bool ShouldDisplayReward(int) const override { return rewardType == RewardType::CLAN_CHEST; }
    std::optional<Reward::Detail> GetDetail(int chestId) const override;
    RewardSortKey GetSortKey(int chestId) const override;
    std::optional<int> GetRarity(int chestId, const ICloneableRewardInfo*) const override;
    /// Those that are still to be opened.
    int64_t GetOwnedAmount(int chestId, int) const override;

private:
    RewardType rewardType;
};

} // namespace Pellory
