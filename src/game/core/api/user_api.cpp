/*
 * Sends the requests about the player's own name and avatar and about other players. The two calls
 * that change something set `mustTakeEffectOnce`, since a repeated request could otherwise apply
 * the change again, and their paths are also in `InsistentCalls`. The lookups carry just the
 * caller's `retry`.
 */
#include "game/core/api/user_api.h"

#include "game/core/records/other_user.h"
#include "game/core/records/user_preview.h"

namespace Pellory {

void UserAPI::ConsumeRenameToken(int tokenId, const std::string& newUsername, RemoteSuccessCallback<> success,
                                 RemoteFailureCallback<> failure, bool retry) {
    // The server receives the token's id under the key "item_id". Change the path here and in
    // `InsistentCalls` together.
    Call("game/user/consume_rename_token/", {{"item_id", tokenId}, {"new_name", newUsername}}, success, failure,
         {.retry = retry, .mustTakeEffectOnce = true});
}

void UserAPI::SelectAvatar(int avatarType, int avatarId, RemoteSuccessCallback<> success,
                           RemoteFailureCallback<> failure, bool retry) {
    Call("game/user/select_avatar/", {{"avatar_type", avatarType}, {"avatar_id", avatarId}}, success, failure,
         {.retry = retry, .mustTakeEffectOnce = true});
}

void UserAPI::GetOtherUserPacket(int otherUserId, RemoteSuccessCallback<Ref<OtherUserPacket>> success,
                                 RemoteFailureCallback<> failure, bool retry) {
    Call("game/user/get_other_user_packet/", {{"other_user_id", otherUserId}}, success, failure, {.retry = retry});
}

void UserAPI::GetOtherUsersPacket(const std::vector<int>& otherUsersIds,
                                  RemoteSuccessCallback<Ref<OtherUsersPacket>> success, RemoteFailureCallback<> failure,
                                  bool retry) {
    Call("game/user/get_other_users_packet/", {{"other_user_ids", otherUsersIds}}, success, failure, {.retry = retry});
}

// Gives the same packet type as `GetOtherUsersPacket`, so a caller can handle both answers alike.
void UserAPI::SearchByName(const std::string& username, RemoteSuccessCallback<Ref<OtherUsersPacket>> success,
                           RemoteFailureCallback<> failure, bool retry) {
    Call("game/user/search_by_name/", {{"username", username}}, success, failure, {.retry = retry});
}

void UserAPI::GetUserPreviews(const std::vector<int>& otherUsersIds,
                              RemoteSuccessCallback<Ref<UserPreviewsResponse>> success, RemoteFailureCallback<> failure,
                              bool retry) {
    // The list is sent whole, so the caller has to split it by
    // `MAX_NUM_USER_PREVIEWS_PER_REQUEST`: 120 ids make three calls, with 50, 50 and 20.
    Call("game/user/get_user_previews/", {{"other_user_ids", otherUsersIds}}, success, failure, {.retry = retry});
}

} // namespace Pellory
