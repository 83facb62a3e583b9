/*
 * Sends the requests about blocked players to the server. Unblocking goes out directly, while
 * blocking first passes the confirmation and breaks the relationship; both end in
 * `SetBlockedUserInternal`.
 */
#include "game/chat/ui/friends/block_api.h"

#include "game/chat/model/relationship_api.h"
#include "game/chat/ui/friends/ui_block_service.h"

namespace Pellory {

void BlockAPI::SetBlockedUser(int blockedUserId, bool blocked, RemoteSuccessCallback<> success,
                              RemoteFailureCallback<> failure, bool retry) {
    if (!blocked) {
        SetBlockedUserInternal(blockedUserId, /*blocked=*/false, success, failure, retry);
        return;
    }
    // If the player declines, neither `success` nor `failure` runs.
    UIBlockService::DisplayBlockConfirmationIfNeeded(blockedUserId, [=] {
        // Also succeeds if the two players have no relationship.
        RelationshipAPI::SafeBreakRelationshipBidirectional(blockedUserId, /*success=*/{}, /*failure=*/{},
                                                            /*retry=*/true);
        // Sent without waiting for the relationship to be broken, and whatever the outcome of
        // that. The lambda holds copies of the callbacks, because the player may confirm after
        // `SetBlockedUser` has returned.
        SetBlockedUserInternal(blockedUserId, /*blocked=*/true, success, failure, retry);
    });
}

void BlockAPI::IsBlockedUser(int blockedUserId, RemoteSuccessCallback<> success, RemoteFailureCallback<> failure,
                             bool retry) {
    Call("game/message/v2/is_blocked_user/", {{"blocked_user_id", blockedUserId}}, success, failure, OverSocket(retry));
}

void BlockAPI::GetBlockedUsers(RemoteSuccessCallback<> success, RemoteFailureCallback<> failure, bool retry) {
    Call("game/message/v2/get_blocked_users/", {}, success, failure, OverSocket(retry));
}

// Neither asks for confirmation nor changes the relationship; `SetBlockedUser` takes care of both.
void BlockAPI::SetBlockedUserInternal(int blockedUserId, bool blocked, RemoteSuccessCallback<> success,
                                      RemoteFailureCallback<> failure, bool retry) {
    Call("game/message/v2/set_blocked_user/", {{"blocked_user_id", blockedUserId}, {"blocked", blocked}}, success,
         failure, OverSocket(retry));
}

} // namespace Pellory
