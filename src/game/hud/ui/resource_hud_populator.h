#pragma once

#include "game/common/records/reward_type.h"
#include "game/common/ui/view_widget_populator.h"

namespace Pellory {

/// A strip that shows how much the player owns of a fixed list of rewards.
class ResourceHudPopulator final : public ViewWidgetPopulator {
public:
    struct RewardTypeIdPair {
        RewardType rewardType = RewardType::RESOURCE;
        int rewardId = 0;

        static void Describe(Fields<RewardTypeIdPair>& fields);
    };

    static void Describe(Fields<ResourceHudPopulator>& fields);

private:
    void StartRuntimePopulating() override;

    void OnAmountChange(int64_t oldAmount, int64_t newAmount);
    void PopulateRewards();

    std::vector<RewardTypeIdPair> rewardsToDisplay;
    /// A longer list shows its pictures alone.
    int showAmountRewardLimit = 0;
};

} // namespace Pellory
