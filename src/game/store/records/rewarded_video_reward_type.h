#pragma once

#include "runtime/enum_names.h"

namespace Pellory {

/// The kind of reward that the player gets for watching a video.
NAMED_ENUM(RewardedVideoRewardType, STORE_ITEM, SPEEDUP);

} // namespace Pellory
