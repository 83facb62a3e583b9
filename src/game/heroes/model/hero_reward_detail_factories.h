#pragma once

#include "game/common/rewards/reward_detail_factory.h"

namespace Pellory {

/// Base of the factories for rewards whose id is a hero type.
class AbstractHeroRewardDetailFactory : public AbstractRewardDetailFactory {
public:
    static constexpr int HERO_SORT_GROUP = 4;

    RewardSortKey GetSortKey(int rewardId) const override { return {HERO_SORT_GROUP, rewardId}; }
    std::optional<int> GetRarity(int rewardId, const ICloneableRewardInfo*) const override;
};

/// Describes a whole hero as a reward, as opposed to shards.
class HeroRewardDetailFactory : public AbstractHeroRewardDetailFactory {
public:
    std::optional<Reward::Detail> GetDetail(int rewardId) const override;
    /// Returns 1 if the player has a record of the hero, even if they don't own the hero yet.
    int64_t GetOwnedAmount(int rewardId, int) const override;
    int64_t GetOwnedCap(int, int) const override { return 1; }
};

class HeroShardRewardDetailFactory : public AbstractHeroRewardDetailFactory {
public:
    std::optional<Reward::Detail> GetDetail(int rewardId) const override;
    /// The number of shards collected since the hero reached the current rank.
    int64_t GetOwnedAmount(int rewardId, int) const override;
    int64_t GetOwnedCap(int, int) const override { return -1; }
    std::optional<DictionaryRef> GetDeepLinkWidgetData(int rewardId) const override;
};

} // namespace Pellory
