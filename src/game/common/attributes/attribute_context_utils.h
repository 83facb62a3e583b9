#pragma once

#include "game/common/records/reward_type.h"
#include "runtime/value.h"

namespace Pellory {

/// Writes the common entries of a query's context, each in place of an earlier one.
class AttributeContextUtils {
public:
    static void AddBiomeContext(int64_t biomeId, const ValueDictionary& context);
    static void AddRewardTypeContext(RewardType rewardType, const ValueDictionary& context);
    static void AddRewardIdContext(int64_t rewardId, const ValueDictionary& context);
    static void AddUserSplitTestsContext(const ValueDictionary& context);
};

} // namespace Pellory
