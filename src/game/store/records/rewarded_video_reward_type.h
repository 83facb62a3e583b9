#pragma once

#include "runtime/enum_names.h"

namespace Pellory {

/// What the player gets for watching a video.
NAMED_ENUM(RewardedVideoRewardType, STORE_ITEM, SPEEDUP);

} // namespace Pellory
