/*
 * Compares the sort keys of rewards and builds the argument list for the view with a reward's
 * details. The short overloads pick fields from a record and leave the rest to the defaults of the
 * full one.
 */
#include "game/common/records/reward_model_utility.h"

#include "game/common/records/reward.h"
#include "game/common/records/reward_description.h"
#include "runtime/sort.h"
#include "ui/views/view_layer_pair.h"

namespace Pellory {

int RewardModelUtility::CompareSortKey(RewardSortKey lhsKey, RewardSortKey rhsKey, bool descending) {
    // Pairs compare by group first, so (1, 9) comes before (2, 0) in ascending order. Swapping the
    // operands reverses both parts.
    return descending ? Compare(rhsKey, lhsKey) : Compare(lhsKey, rhsKey);
}

ListRef RewardModelUtility::BuildRewardDetailArgs(RewardType rewardType, int rewardId, std::optional<int64_t> amount,
                                                  bool showOwnedCount, const ViewLayerPair* viewLayerPair,
                                                  bool showInventory,
                                                  const std::optional<DictionaryRef>& protectedCapContext,
                                                  const Ref<ICloneableRewardInfo>& reward) {
    // The list is positional, and its order differs from that of the parameters: `showOwnedCount`
    // stands before `amount`.
    const ListRef args{rewardType, rewardId, showOwnedCount, amount, showInventory, protectedCapContext, reward};
    // The callback "present_view" takes the view's address and layer in front of the view's own arguments.
    if (viewLayerPair)
        args.Items().insert(args.begin(), {viewLayerPair->viewAddress, viewLayerPair->layerName});
    return args;
}

ListRef RewardModelUtility::BuildRewardDetailArgs(const Reward& reward) {
    return BuildRewardDetailArgs(reward.rewardType, reward.rewardId, reward.amount);
}

ListRef RewardModelUtility::BuildRewardDetailArgs(const RewardDescription& rewardDescription) {
    // Passes the lower end of the range. For 5 to 10 this is 5, whereas
    // `RewardDescription::ToReward` gives 10.
    return BuildRewardDetailArgs(rewardDescription.rewardType, rewardDescription.rewardAssetId,
                                 rewardDescription.minCount);
}

} // namespace Pellory
