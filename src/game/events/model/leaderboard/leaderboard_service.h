#pragma once

#include "game/events/model/leaderboard/leaderboard_api.h"

namespace Pellory {

class LeaderboardService {
public:
    static constexpr int GROUP_LEADERBOARD_CACHE_SECONDS = 60;

    /// Always asks the server. Unless forced, `success` first hears a recent answer of that scope, and so runs twice.
    static void GetCachedGroupStatusLeaderboard(bool global, LeaderboardAPI::Success success,
                                                RemoteFailureCallback<> failure, bool force, bool retry);
};

} // namespace Pellory
