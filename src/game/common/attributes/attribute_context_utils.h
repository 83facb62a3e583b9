#pragma once

#include "game/common/records/reward_type.h"
#include "runtime/value.h"

namespace Pellory {

/// Adds entries to `context`, which is the context of an attribute query. An existing entry with the same key is
/// overwritten.
class AttributeContextUtils {
public:
    static void AddBiomeContext(int64_t biomeId, const DictionaryRef& context);
    static void AddRewardTypeContext(RewardType rewardType, const DictionaryRef& context);
    static void AddRewardIdContext(int64_t rewardId, const DictionaryRef& context);
    static void AddUserSplitTestsContext(const DictionaryRef& context);
};

} // namespace Pellory
