/*
 * Wraps each server call about allies in a typed method that passes on a path, the named
 * arguments, both callbacks and the sending options. The methods keep no state and return nothing:
 * results arrive through the callbacks, and `AllyStore` hooks into parts of responses by name.
 * Every call except `BuyAlly` uses `OverSocket`.
 */
#include "game/groups/model/ally_api.h"

#include "game/groups/records/ally.h"
#include "game/groups/records/ally_packets.h"

namespace Pellory {

// The success callback gets no packet; `AllyStore` has a hook for `ally_stats_info`.
void AllyAPI::GetAllyStatsInfo(RemoteSuccessCallback<> success, RemoteFailureCallback<> failure, bool retry) {
    Call("game/ally/get_ally_stats_info/", {}, success, failure, OverSocket(retry));
}

void AllyAPI::GetOfferedAllies(int allyUserId, RemoteSuccessCallback<> success, RemoteFailureCallback<> failure,
                               bool retry) {
    Call("game/ally/get_offered_allies/", {{"ally_user_id", allyUserId}}, success, failure, OverSocket(retry));
}

void AllyAPI::GetAllies(RemoteSuccessCallback<Ref<AlliesPacket>> success, RemoteFailureCallback<> failure, bool retry) {
    Call("game/ally/get_allies/", {}, success, failure, OverSocket(retry));
}

// Both ids are needed, because an ally's id is only unique among the heroes of one player.
void AllyAPI::GetAlly(int allyUserId, int allyId, RemoteSuccessCallback<Ref<Ally>> success,
                      RemoteFailureCallback<> failure, bool retry) {
    Call("game/ally/get_ally/", {{"ally_user_id", allyUserId}, {"ally_id", allyId}}, success, failure,
         OverSocket(retry));
}

// The maximum comes before the minimum. Both have the same type, so swapped arguments would
// compile.
void AllyAPI::SearchAllies(int64_t maxCost, int64_t minCost, RemoteSuccessCallback<Ref<AlliesPacket>> success,
                           RemoteFailureCallback<> failure, bool retry) {
    Call("game/ally/search_allies/", {{"max_cost", maxCost}, {"min_cost", minCost}}, success, failure,
         OverSocket(retry));
}

void AllyAPI::SearchAlliesByUsername(const std::string& allyUsername, RemoteSuccessCallback<Ref<AlliesPacket>> success,
                                     RemoteFailureCallback<> failure, bool retry) {
    Call("game/ally/search_allies_by_username/", {{"ally_username", allyUsername}}, success, failure,
         OverSocket(retry));
}

void AllyAPI::BuyAlly(int allyUserId, int allyId, int64_t expectedCost,
                      RemoteSuccessCallback<Ref<AllyUpdatePacket>> success, RemoteFailureCallback<> failure,
                      bool retry) {
    // Hiring costs resources, so a repeated call must not count twice. `expected_cost` tells the
    // server which price the caller assumed.
    Call("game/ally/buy_ally/", {{"ally_user_id", allyUserId}, {"ally_id", allyId}, {"expected_cost", expectedCost}},
         success, failure, {.retry = retry, .mustTakeEffectOnce = true});
}

void AllyAPI::GetDropAllyRefund(int allyUserId, int allyId, RemoteSuccessCallback<Ref<AllyRefundInfo>> success,
                                RemoteFailureCallback<> failure, bool retry) {
    Call("game/ally/get_drop_ally_refund/", {{"ally_user_id", allyUserId}, {"ally_id", allyId}}, success, failure,
         OverSocket(retry));
}

void AllyAPI::DropAlly(int allyUserId, int allyId, RemoteSuccessCallback<Ref<AllyUpdatePacket>> success,
                       RemoteFailureCallback<> failure, bool retry) {
    Call("game/ally/drop_ally/", {{"ally_user_id", allyUserId}, {"ally_id", allyId}}, success, failure,
         OverSocket(retry));
}

} // namespace Pellory
