#pragma once

#include "game/services/model/reward_reveal_type.h"

#include <utility>

namespace Pellory {

/// A sort group, and the rank within it.
using RewardSortKey = std::pair<int, int>;

class RewardModelUtility {
public:
    using RewardRevealType = Pellory::RewardRevealType;

    static int CompareSortKey(RewardSortKey lhsKey, RewardSortKey rhsKey, bool descending = false);
};

} // namespace Pellory
