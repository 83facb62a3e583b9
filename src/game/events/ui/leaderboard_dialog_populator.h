#pragma once

#include "runtime/value.h"

namespace Pellory {

/// The standing leaderboards, of players and of groups.
class LeaderboardDialogPopulator {
public:
    enum class LeaderboardType { User, Group };

    static ValueList BuildArgs(LeaderboardType type) { return {type}; }

    // TODO(LeaderboardDialogPopulator): the screen itself.
};

} // namespace Pellory
