/*
 * Answers questions about a reward by finding the detail factory for its type through
 * `RewardService` and passing the reward's id to it. Nothing is cached here, so each call looks up
 * the factory again. `CanAfford` builds on `GetOwnedAmount` and is the one query that checks for a
 * factory first.
 */
#include "game/common/rewards/cloneable_reward_extensions.h"

#include "game/common/records/reward_description.h"
#include "game/common/rewards/reward_service.h"

namespace Pellory {

bool ICloneableRewardExtensions::CanAfford(const ICloneableReward& reward) {
    // The check for a factory must come first, because `GetOwnedAmount` throws without one. Owning
    // exactly the amount is enough: 50 owned covers a cost of 50.
    return RewardService::HasDetailFactory(reward.GetRewardType()) &&
           ICloneableRewardInfoExtensions::GetOwnedAmount(reward) >= reward.Amount();
}

Ref<RewardDescription> ICloneableRewardExtensions::AsRewardDescription(const ICloneableReward& reward) {
    const auto description = New<RewardDescription>();
    description->rewardType = reward.GetRewardType();
    description->rewardAssetId = reward.RewardId();
    // An amount of 5 becomes the range from 5 to 5.
    description->minCount = description->maxCount = reward.Amount();
    return description;
}

// Leaves out the amount, so 10 and 20 of the same item have the same identity.
// `RewardService::MergeRewards` groups rewards by the same pair.
std::pair<RewardType, int> ICloneableRewardExtensions::GetIdentityTuple(const ICloneableReward& reward) {
    return {reward.GetRewardType(), reward.RewardId()};
}

std::optional<Reward::Detail> ICloneableRewardInfoExtensions::GetDetail(const ICloneableRewardInfo& reward) {
    return RewardService::GetRewardDetailFactory(reward).GetDetail(reward.RewardId());
}

bool ICloneableRewardInfoExtensions::ShouldDisplay(const ICloneableRewardInfo& reward) {
    return RewardService::GetRewardDetailFactory(reward).ShouldDisplayReward(reward.RewardId());
}

Dictionary<std::string, std::string>
ICloneableRewardInfoExtensions::GetDisplayProperties(const ICloneableRewardInfo& reward) {
    return RewardService::GetRewardDetailFactory(reward).GetDisplayProperties(reward.RewardId());
}

RewardSortKey ICloneableRewardInfoExtensions::GetSortKey(const ICloneableRewardInfo& reward) {
    return RewardService::GetRewardDetailFactory(reward).GetSortKey(reward.RewardId());
}

std::optional<int> ICloneableRewardInfoExtensions::GetRarity(const ICloneableRewardInfo& reward) {
    // Passes the reward along with its id, for factories that need more than the id to find the
    // rarity.
    return RewardService::GetRewardDetailFactory(reward).GetRarity(reward.RewardId(), &reward);
}

std::optional<float> ICloneableRewardInfoExtensions::GetValue(const ICloneableRewardInfo& reward) {
    return RewardService::GetRewardDetailFactory(reward).GetValue(reward.RewardId());
}

int64_t ICloneableRewardInfoExtensions::GetOwnedAmount(const ICloneableRewardInfo& reward, int offsetAmount) {
    // Where the factory takes the offset into account, 10 owned with an offset of 3 gives 7.
    return RewardService::GetRewardDetailFactory(reward).GetOwnedAmount(reward.RewardId(), offsetAmount);
}

int64_t ICloneableRewardInfoExtensions::GetOwnedCap(const ICloneableRewardInfo& reward, int offsetAmount) {
    return RewardService::GetRewardDetailFactory(reward).GetOwnedCap(reward.RewardId(), offsetAmount);
}

} // namespace Pellory
