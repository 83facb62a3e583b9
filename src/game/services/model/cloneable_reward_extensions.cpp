/*
 * Converts a reward into a RewardDescription, or into a pair of type and id that leaves out the
 * amount, so that 10 and 50 of the same item have equal pairs.
 */
#include "game/services/model/cloneable_reward_extensions.h"

#include "game/services/model/reward_description.h"

namespace Pellory {

Ref<RewardDescription> ICloneableRewardExtensions::AsRewardDescription(const ICloneableReward& reward) {
    const Ref<RewardDescription> description = New<RewardDescription>();
    description->rewardType = reward.GetRewardType();
    description->rewardAssetId = reward.RewardId();
    // Equal bounds make the range a single number.
    description->minCount = description->maxCount = reward.Amount();
    return description;
}

std::pair<RewardType, int> ICloneableRewardExtensions::GetIdentityTuple(const ICloneableReward& reward) {
    return {reward.GetRewardType(), reward.RewardId()};
}

} // namespace Pellory
