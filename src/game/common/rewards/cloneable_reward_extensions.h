#pragma once

#include "game/common/records/reward.h"
#include "game/common/records/reward_model_utility.h"

#include <algorithm>

namespace Pellory {

struct RewardDescription;

class ICloneableRewardExtensions {
public:
    /// Whether the player owns at least this amount. Returns false if the reward's type has no `IRewardDetailFactory`,
    /// for example because this version of the client doesn't know the type.
    static bool CanAfford(const ICloneableReward& reward);

    /// Whether the player owns at least the amount of each of these rewards. Checks each reward by itself, so two
    /// amounts of the same resource are not added up.
    template <class T>
    static bool CanAfford(const std::vector<Ref<T>>& rewards) {
        return std::ranges::all_of(rewards, [](const Ref<T>& reward) { return CanAfford(*reward); });
    }

    /// Converts the reward to a `RewardDescription` with a single amount instead of a range.
    static Ref<RewardDescription> AsRewardDescription(const ICloneableReward& reward);
    static std::pair<RewardType, int> GetIdentityTuple(const ICloneableReward& reward);
};

/// Looks up details of a reward, such as its name and how much of it the player owns. They come from the
/// `IRewardDetailFactory` for the reward's type. Throws `ArgumentOutOfRangeError` if the type has no factory.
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
