#pragma once

#include "game/common/rewards/reward_detail_factory.h"

namespace Pellory {

/// Describes furniture as a reward, whose id is an equipment id. `AddObservationOnAmountChange` isn't supported and
/// throws.
class EquipmentRewardDetailFactory : public AbstractRewardDetailFactory {
public:
    static constexpr int EQUIPMENT_SORT_GROUP = 5;

    bool ShouldDisplayReward(int rewardId) const override;
    std::optional<Reward::Detail> GetDetail(int rewardId) const override;
    Dictionary<std::string, std::string> GetDisplayProperties(int rewardId) const override;
    RewardSortKey GetSortKey(int rewardId) const override;
    /// Returns the number that reward cards show for the rarity. Null if the reward doesn't specify a rarity.
    std::optional<int> GetRarity(int rewardId, const ICloneableRewardInfo* reward) const override;
    int64_t GetOwnedAmount(int rewardId, int offsetAmount) const override;
    int64_t GetOwnedCap(int, int) const override { return -1; }
    bool IsGiftable(int rewardId) const override;
};

} // namespace Pellory
