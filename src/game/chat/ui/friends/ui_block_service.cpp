/*
 * Puts a confirmation popup in front of a block when gifts may be lost by it, and leaves the block
 * itself to the caller's callback.
 */
#include "game/chat/ui/friends/ui_block_service.h"

#include "game/common/ui/confirmation_popup_controller.h"
#include "game/groups/model/gift_api.h"
#include "game/groups/ui/gifts/gift_service.h"

namespace Pellory {

void UIBlockService::DisplayBlockConfirmationIfNeeded(int blockedUserId, const Completion<>& onConfirmBlock) {
    const bool hasGift = GiftService::ExistsPendingGiftFromUser(blockedUserId);
    // Until the client knows all gifts, there may be others from this user.
    const bool mayHaveGift = hasGift || !GiftService::HasFullGiftState();
    // With gifting unfolded, no known gift and the full gift state loaded, this blocks at once; if
    // that state is still incomplete, the popup appears.
    if (!GiftService::IsGiftingUnfolded() || !mayHaveGift) {
        onConfirmBlock();
        return;
    }
    const LocalizedString message =
        hasGift ? "You currently have unaccepted gifts from that player. Blocking will automatically reject unaccepted "
                  "gifts."
                : "Blocking will automatically reject outstanding gifts from that player, if there are any.";
    // Captures by value because the popup can run this after the function has returned, when the
    // caller's `onConfirmBlock` may be gone.
    const auto rejectAndBlock = [=] {
        // No callbacks are set, so the block does not depend on how the rejection ends.
        GiftAPI::RejectAllFromUser(blockedUserId, /*success=*/{}, /*failure=*/{}, /*retry=*/true);
        onConfirmBlock();
    };
    ConfirmationPopupController::Instance().Show(LocalizedString("Are you sure?"), message, rejectAndBlock,
                                                 LocalizedString("Block and Reject Gifts"), LocalizedString("Cancel"),
                                                 {.isDestructive = true});
}

} // namespace Pellory
