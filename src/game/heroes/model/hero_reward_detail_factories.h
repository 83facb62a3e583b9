#pragma once

#include "game/common/rewards/reward_detail_factory.h"

namespace Pellory {

/// Base of the rewards whose id is a hero type.
class AbstractHeroRewardDetailFactory : public AbstractRewardDetailFactory {
public:
    static constexpr int HERO_SORT_GROUP = 4;

    RewardSortKey GetSortKey(int rewardId) const override { return {HERO_SORT_GROUP, rewardId}; }
    std::optional<int> GetRarity(int rewardId, const ICloneableRewardInfo*) const override;
};

/// A whole hero, unlocked or granted.
class HeroRewardDetailFactory : public AbstractHeroRewardDetailFactory {
public:
    std::optional<Reward::Detail> GetDetail(int rewardId) const override;
    /// 1 for any record, hired or not.
    int64_t GetOwnedAmount(int rewardId, int) const override;
    int64_t GetOwnedCap(int, int) const override { return 1; }
};

class HeroShardRewardDetailFactory : public AbstractHeroRewardDetailFactory {
public:
    std::optional<Reward::Detail> GetDetail(int rewardId) const override;
    /// Those gathered since the hero's rank began.
    int64_t GetOwnedAmount(int rewardId, int) const override;
    int64_t GetOwnedCap(int, int) const override { return -1; }
    std::optional<ValueDictionary> GetDeepLinkWidgetData(int rewardId) const override;
};

} // namespace Pellory
