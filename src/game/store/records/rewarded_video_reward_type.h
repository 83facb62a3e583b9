#pragma once

#include "runtime/enum_names.h"

namespace Pellory {

/// What watching a video earns.
NAMED_ENUM(RewardedVideoRewardType, STORE_ITEM, SPEEDUP);

} // namespace Pellory
