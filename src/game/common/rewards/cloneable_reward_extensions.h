#pragma once

#include "game/common/records/reward.h"
#include "game/common/records/reward_model_utility.h"

#include <algorithm>

namespace Pellory {

struct RewardDescription;

class ICloneableRewardExtensions {
public:
    /// What is of a kind that this version does not know can't be paid.
    static bool CanAfford(const ICloneableReward& reward);

    /// Each on its own: two costs of the same thing are not added up.
    template <class T>
    static bool CanAfford(const std::vector<Ref<T>>& rewards) {
        return std::ranges::all_of(rewards, [](const Ref<T>& reward) { return CanAfford(*reward); });
    }

    /// A description of exactly that amount.
    static Ref<RewardDescription> AsRewardDescription(const ICloneableReward& reward);
    static std::pair<RewardType, int> GetIdentityTuple(const ICloneableReward& reward);
};

/// The short way to a reward's detail factory. A type without one throws `ArgumentOutOfRangeError`.
class ICloneableRewardInfoExtensions {
public:
    static std::optional<Reward::Detail> GetDetail(const ICloneableRewardInfo& reward);
    static bool ShouldDisplay(const ICloneableRewardInfo& reward);
    static Dictionary<std::string, std::string> GetDisplayProperties(const ICloneableRewardInfo& reward);
    static RewardSortKey GetSortKey(const ICloneableRewardInfo& reward);
    static std::optional<int> GetRarity(const ICloneableRewardInfo& reward);
    static std::optional<float> GetValue(const ICloneableRewardInfo& reward);
    static int64_t GetOwnedAmount(const ICloneableRewardInfo& reward, int offsetAmount = 0);
    static int64_t GetOwnedCap(const ICloneableRewardInfo& reward, int offsetAmount = 0);
};

} // namespace Pellory
