/*
 * Orders reward sort keys; descending swaps the operands, which reverses group and rank alike.
 */
#include "game/services/model/reward_model_utility.h"

#include "runtime/sort.h"

namespace Pellory {

int RewardModelUtility::CompareSortKey(RewardSortKey lhsKey, RewardSortKey rhsKey, bool descending) {
    return descending ? Compare(rhsKey, lhsKey) : Compare(lhsKey, rhsKey);
}

} // namespace Pellory
