#pragma once

#include "game/events/records/leaderboard_packet.h"
#include "net/base_api.h"

namespace Pellory {

/// The server calls about the permanent leaderboards. `CompetitionAPI` has the calls about the leaderboards of
/// competitions.
class LeaderboardAPI : public BaseAPI {
public:
    using Success = RemoteSuccessCallback<Ref<LeaderboardPacket>>;

    /// Ignores `global`, because this leaderboard has no global version.
    static void GetUserStatusLeaderboard(bool global, Success success, RemoteFailureCallback<> failure, bool retry);
    static void GetUserCounterUnitLeaderboard(int counterUnit, Success success, RemoteFailureCallback<> failure,
                                              bool retry);
    static void GetUserPowerLeaderboard(bool global, Success success, RemoteFailureCallback<> failure, bool retry);
    static void GetUserTroopkillLeaderboard(bool global, Success success, RemoteFailureCallback<> failure, bool retry);
    static void GetGroupPowerLeaderboard(bool global, Success success, RemoteFailureCallback<> failure, bool retry);
    static void GetGroupStatusLeaderboard(bool global, Success success, RemoteFailureCallback<> failure, bool retry);
    static void GetUserRuleRealmScores(RemoteSuccessCallback<Ref<UserRuleRealmScoresPacket>> success,
                                       RemoteFailureCallback<> failure, bool retry);
};

} // namespace Pellory
