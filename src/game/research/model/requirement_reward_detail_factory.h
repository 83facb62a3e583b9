#pragma once

#include "game/common/rewards/reward_detail_factory.h"

namespace Pellory {

/// Describes a requirement as a reward. The reward's id is that of the requirement, and its amount is the level.
class RequirementRewardDetailFactory : public AbstractRewardDetailFactory {
public:
    static constexpr int REQUIREMENT_SORT_RANK = 1;
    static constexpr int DEFAULT_REQUIREMENT_SORT_RANK = 1;

    bool ShouldDisplayReward(int rewardId) const override;
    std::optional<Reward::Detail> GetDetail(int rewardId) const override;
    RewardSortKey GetSortKey(int rewardId) const override;
    /// Returns the level that the player holds, or 0 if it has expired.
    int64_t GetOwnedAmount(int rewardId, int) const override;
    int64_t GetOwnedCap(int rewardId, int) const override;
    Callback<> AddObservationOnAmountChange(int rewardId, const AmountObserver& callback) const override;
};

} // namespace Pellory
