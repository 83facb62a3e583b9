/*
 * Declares calls that hand their answers to callbacks. `retry` is false by default, so a caller
 * that wants a failed request repeated has to say so.
 */
#pragma once

#include "net/base_api.h"

namespace Pellory {

// Declarations are enough here because the callback types only name the packets. Code that reads
// an answer has to include the definition of its packet.
struct OtherUserPacket;
struct OtherUsersPacket;
struct UserPreviewsResponse;

/// The calls that change the player's name and avatar, and those that request the profiles of other players.
class UserAPI : public BaseAPI {
public:
    // The largest number of ids that a caller may pass to `GetUserPreviews` at once. The method
    // itself doesn't split a longer list.
    static constexpr int MAX_NUM_USER_PREVIEWS_PER_REQUEST = 50;

    static void ConsumeRenameToken(int tokenId, const std::string& newUsername, RemoteSuccessCallback<> success,
                                   RemoteFailureCallback<> failure, bool retry = false);
    static void SelectAvatar(int avatarType, int avatarId, RemoteSuccessCallback<> success,
                             RemoteFailureCallback<> failure, bool retry = false);

    static void GetOtherUserPacket(int otherUserId, RemoteSuccessCallback<Ref<OtherUserPacket>> success,
                                   RemoteFailureCallback<> failure, bool retry = false);
    static void GetOtherUsersPacket(const std::vector<int>& otherUsersIds,
                                    RemoteSuccessCallback<Ref<OtherUsersPacket>> success,
                                    RemoteFailureCallback<> failure, bool retry = false);
    static void SearchByName(const std::string& username, RemoteSuccessCallback<Ref<OtherUsersPacket>> success,
                             RemoteFailureCallback<> failure, bool retry = false);
    static void GetUserPreviews(const std::vector<int>& otherUsersIds,
                                RemoteSuccessCallback<Ref<UserPreviewsResponse>> success,
                                RemoteFailureCallback<> failure, bool retry = false);
};

} // namespace Pellory
