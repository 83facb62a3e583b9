/*
 * Sends the three requests about daily rewards over the socket. They differ in their path, in what
 * the success callback receives and in who decides about retries.
 */
#include "game/events/model/checkin/check_in_api.h"

namespace Pellory {

void CheckInAPI::GetUserCheckInRewardStatus(bool includeRewards, RemoteSuccessCallback<> success,
                                            RemoteFailureCallback<> failure, bool retry) {
    // Only this request leaves the choice to the caller, because it just reads the status.
    Call("game/check_in/get_user_check_in_reward_status", {{"include_rewards", includeRewards}}, success, failure,
         OverSocket(retry));
}

void CheckInAPI::CollectUserCheckInReward(bool includeRewards, CollectedCallback success,
                                          RemoteFailureCallback<> failure) {
    // After a lost connection, the server may already have handled the request, so a repeat could
    // collect twice.
    Call("game/check_in/collect_user_check_in_reward", {{"include_rewards", includeRewards}}, success, failure,
         OverSocket(/*retry=*/false));
}

void CheckInAPI::AdvanceUserCheckInReward(bool includeRewards, CollectedCallback success,
                                          RemoteFailureCallback<> failure) {
    Call("game/check_in/advance_user_check_in_reward", {{"include_rewards", includeRewards}}, success, failure,
         OverSocket(/*retry=*/false));
}

} // namespace Pellory
