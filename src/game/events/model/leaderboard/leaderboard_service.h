#pragma once

#include "game/events/model/leaderboard/leaderboard_api.h"

namespace Pellory {

class LeaderboardService {
public:
    static constexpr int GROUP_LEADERBOARD_CACHE_SECONDS = 60;

    /// Requests the leaderboard that ranks crews by status. If the last answer is at most a minute old and
    /// `ignoreCache` isn't set, `success` also receives this answer immediately, before the new one.
    static void GetCachedGroupStatusLeaderboard(bool global, LeaderboardAPI::Success success,
                                                RemoteFailureCallback<> failure, bool ignoreCache, bool retry);
};

} // namespace Pellory
