#pragma once

#include "game/common/records/cloneable_reward.h"
#include "game/common/records/reward_reveal_type.h"

#include <utility>

namespace Nuvo {
struct ViewLayerPair;
}

namespace Pellory {

struct Reward;
struct RewardDescription;

/// A sort group, and the rank within it.
using RewardSortKey = std::pair<int, int>;

class RewardModelUtility {
public:
    using RewardRevealType = Pellory::RewardRevealType;

    static int CompareSortKey(RewardSortKey lhsKey, RewardSortKey rhsKey, bool descending = false);

    /// The arguments of the reward detail view. With a `viewLayerPair` they begin with the view and its layer.
    static ValueList BuildRewardDetailArgs(RewardType rewardType, int rewardId, std::optional<int64_t> amount = {},
                                           bool showOwnedCount = true, const ViewLayerPair* viewLayerPair = nullptr,
                                           bool showInventory = false,
                                           const std::optional<ValueDictionary>& protectedCapContext = {},
                                           const Ref<ICloneableRewardInfo>& reward = nullptr);
    static ValueList BuildRewardDetailArgs(const Reward& reward);
    static ValueList BuildRewardDetailArgs(const RewardDescription& rewardDescription);
    static ValueList BuildItemRewardDetailArgs(int itemId) { return BuildRewardDetailArgs(RewardType::ITEM, itemId); }
};

} // namespace Pellory
