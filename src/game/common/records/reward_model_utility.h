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

/// The sort group of a reward, and its position within that group.
using RewardSortKey = std::pair<int, int>;

class RewardModelUtility {
public:
    using RewardRevealType = Pellory::RewardRevealType;

    static int CompareSortKey(RewardSortKey lhsKey, RewardSortKey rhsKey, bool descending = false);

    /// Builds the arguments of the view that shows a reward's details. If `viewLayerPair` is given, the arguments begin
    /// with the address and the layer of that view.
    static ListRef BuildRewardDetailArgs(RewardType rewardType, int rewardId, std::optional<int64_t> amount = {},
                                         bool showOwnedCount = true, const ViewLayerPair* viewLayerPair = nullptr,
                                         bool showInventory = false,
                                         const std::optional<DictionaryRef>& protectedCapContext = {},
                                         const Ref<ICloneableRewardInfo>& reward = nullptr);
    static ListRef BuildRewardDetailArgs(const Reward& reward);
    static ListRef BuildRewardDetailArgs(const RewardDescription& rewardDescription);
    static ListRef BuildItemRewardDetailArgs(int itemId) { return BuildRewardDetailArgs(RewardType::ITEM, itemId); }
};

} // namespace Pellory
