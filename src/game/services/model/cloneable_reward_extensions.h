#pragma once

#include "game/services/model/cloneable_reward.h"

namespace Pellory {

struct RewardDescription;

class ICloneableRewardExtensions {
public:
    /// A description of exactly that amount.
    static Ref<RewardDescription> AsRewardDescription(const ICloneableReward& reward);
    static std::pair<RewardType, int> GetIdentityTuple(const ICloneableReward& reward);
};

} // namespace Pellory
