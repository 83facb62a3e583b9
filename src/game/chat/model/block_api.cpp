/*
 * Blocks and unblocks users through server calls. Unblocking is sent at once, while blocking first
 * passes through `UIBlockService`, which asks for confirmation if gifts may be lost. Once that is
 * settled, the relationship is broken and then the block is sent.
 */
#include "game/chat/model/block_api.h"

#include "game/chat/model/relationship_api.h"
#include "game/common/ui/confirmation_popup_controller.h"
#include "game/groups/model/gift_api.h"
#include "game/groups/model/gift_state_store.h"

namespace Pellory {

void BlockAPI::SetBlockedUser(int blockedUserId, bool blocked, RemoteSuccessCallback<> success,
                              RemoteFailureCallback<> failure, bool retry) {
    if (!blocked) {
        SetBlockedUserInternal(blockedUserId, false, success, failure, retry);
        return;
    }
    // The lambda copies the arguments, because it may run long after this method has returned,
    // when the player answers the popup. If the player cancels, neither `success` nor `failure` is
    // called from here.
    UIBlockService::DisplayBlockConfirmationIfNeeded(blockedUserId, [=] {
        // This call gets empty callbacks, so the caller only learns the result of the block
        // itself.
        RelationshipAPI::SafeBreakRelationshipBidirectional(blockedUserId, {}, {}, true);
        SetBlockedUserInternal(blockedUserId, true, success, failure, retry);
    });
}

void BlockAPI::IsBlockedUser(int blockedUserId, RemoteSuccessCallback<> success, RemoteFailureCallback<> failure,
                             bool retry) {
    Call("game/message/v2/is_blocked_user/", {{"blocked_user_id", blockedUserId}}, success, failure, OverSocket(retry));
}

void BlockAPI::GetBlockedUsers(RemoteSuccessCallback<> success, RemoteFailureCallback<> failure, bool retry) {
    Call("game/message/v2/get_blocked_users/", {}, success, failure, OverSocket(retry));
}

void BlockAPI::SetBlockedUserInternal(int blockedUserId, bool blocked, RemoteSuccessCallback<> success,
                                      RemoteFailureCallback<> failure, bool retry) {
    Call("game/message/v2/set_blocked_user/", {{"blocked_user_id", blockedUserId}, {"blocked", blocked}}, success,
         failure, OverSocket(retry));
}

void UIBlockService::DisplayBlockConfirmationIfNeeded(int blockedUserId, const Completion<>& onConfirmBlock) {
    const bool hasGift = GiftService::ExistsPendingGiftFromUser(blockedUserId);
    // Blocks without asking if gifting isn't unfolded, or if the complete gift state shows no gift
    // from this user. If no gift is found but the state is incomplete, there may still be one, so
    // the popup appears with the vaguer message.
    if (!GiftService::IsGiftingUnfolded() || (!hasGift && GiftService::HasFullGiftState())) {
        onConfirmBlock();
        return;
    }
    const LocalizedString message =
        hasGift ? "You currently have unaccepted gifts from that player. Blocking will automatically reject unaccepted "
                  "gifts."
                : "Blocking will automatically reject outstanding gifts from that player, if there are any.";
    // Rejects the gifts before the block is sent. The block doesn't depend on the answer to the
    // rejection.
    const auto rejectAndBlock = [=] {
        GiftAPI::RejectAllFromUser(blockedUserId, {}, {}, true);
        onConfirmBlock();
    };
    ConfirmationPopupController::Instance().Show(LocalizedString("Are you sure?"), message, rejectAndBlock,
                                                 LocalizedString("Block and Reject Gifts"), "Cancel", {.isLoss = true});
}

} // namespace Pellory
