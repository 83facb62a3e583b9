/*
 * Sends the leaderboard requests to the server. Each method only picks an endpoint and its
 * arguments and hands both callbacks to `Call`, with `retry` passed on through `OverSocket`;
 * nothing is stored here.
 */
#include "game/events/model/leaderboard/leaderboard_api.h"

namespace Pellory {

void LeaderboardAPI::GetUserStatusLeaderboard(bool /*global*/, Success success, RemoteFailureCallback<> failure,
                                              bool retry) {
    Call("game/leaderboard/get_user_status_leaderboard/", DictionaryRef(), success, failure, OverSocket(retry));
}

// Has no `global` parameter; the counter unit alone selects the leaderboard.
void LeaderboardAPI::GetUserCounterUnitLeaderboard(int counterUnit, Success success, RemoteFailureCallback<> failure,
                                                   bool retry) {
    Call("game/leaderboard/get_user_counter_unit_leaderboard/", {{"counter_unit_id", counterUnit}}, success, failure,
         OverSocket(retry));
}

// `global` travels as "use_global_rank", as it does in the troop kill and group requests below.
void LeaderboardAPI::GetUserPowerLeaderboard(bool global, Success success, RemoteFailureCallback<> failure,
                                             bool retry) {
    Call("game/leaderboard/get_user_power_leaderboard/", {{"use_global_rank", global}}, success, failure,
         OverSocket(retry));
}

void LeaderboardAPI::GetUserTroopkillLeaderboard(bool global, Success success, RemoteFailureCallback<> failure,
                                                 bool retry) {
    Call("game/leaderboard/get_user_troopkill_leaderboard/", {{"use_global_rank", global}}, success, failure,
         OverSocket(retry));
}

void LeaderboardAPI::GetGroupPowerLeaderboard(bool global, Success success, RemoteFailureCallback<> failure,
                                              bool retry) {
    Call("game/leaderboard/get_group_power_leaderboard/", {{"use_global_rank", global}}, success, failure,
         OverSocket(retry));
}

// Sends a request on every call. `LeaderboardService::GetCachedGroupStatusLeaderboard` wraps this
// method to show a recent answer first, and still calls it each time to refresh that answer.
void LeaderboardAPI::GetGroupStatusLeaderboard(bool global, Success success, RemoteFailureCallback<> failure,
                                               bool retry) {
    Call("game/leaderboard/get_group_status_leaderboard/", {{"use_global_rank", global}}, success, failure,
         OverSocket(retry));
}

// Answers with a `UserRuleRealmScoresPacket` instead of the `LeaderboardPacket` of the other
// calls, hence the callback type written out here. It takes no arguments for the server.
void LeaderboardAPI::GetUserRuleRealmScores(RemoteSuccessCallback<Ref<UserRuleRealmScoresPacket>> success,
                                            RemoteFailureCallback<> failure, bool retry) {
    Call("game/leaderboard/get_user_rule_realm_scores/", {}, success, failure, OverSocket(retry));
}

} // namespace Pellory
