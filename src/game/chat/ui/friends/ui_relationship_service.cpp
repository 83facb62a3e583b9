#include "game/chat/ui/friends/ui_relationship_service.h"

#include "foundation/localization/localized_string.h"
#include "game/chat/model/relationship_api.h"
#include "game/chat/model/relationship_store.h"
#include "game/chat/ui/friends/block_api.h"
#include "game/common/player_facing_errors.h"
#include "game/common/toasts/pellory_toast_manager.h"

namespace Pellory {

void UIRelationshipService::AddFriend(int userId) {
    // If the other player has already sent a friend request, this accepts it. `RelationshipToastProducer` then shows a
    // toast about the new friend, so this function shows none.
    const bool isRequest = !RelationshipStore::Instance().followers.Contains(userId);
    const auto onSuccess = [isRequest](const Value&) {
        if (isRequest)
            PelloryToastManager::Instance().ShowToastToPlayer(ToastType::Generic,
                                                              LocalizedString("You have sent a friend request!"));
    };
    RelationshipAPI::AddRelationship(userId, onSuccess, GetPlayerFacingFailureCallback(), /*retry=*/true);
}

void UIRelationshipService::CancelRequest(int userId) {
    RelationshipAPI::BreakRelationship(userId, /*bidirectional=*/false, /*success=*/{},
                                       GetPlayerFacingFailureCallback(),
                                       /*retry=*/true);
}

void UIRelationshipService::Block(int userId, const Callback<>& onSuccess) {
    BlockAPI::SetBlockedUser(
        userId, /*blocked=*/true, [onSuccess](const Value&) { onSuccess.InvokeIfSet(); },
        GetPlayerFacingFailureCallback(), /*retry=*/true);
}

void UIRelationshipService::Unblock(int userId) {
    BlockAPI::SetBlockedUser(userId, /*blocked=*/false, /*success=*/{}, GetPlayerFacingFailureCallback(),
                             /*retry=*/true);
}

} // namespace Pellory
