#pragma once

#include "runtime/enum_names.h"

namespace Pellory {

/// How rewards are shown to the player once they have been granted.
NAMED_ENUM(RewardRevealType, CHEST_OPENING = 0, REWARD_BURSTING = 1, REWARD_SUMMARY = 2, NONE = 100);

} // namespace Pellory
