#pragma once

#include "net/base_api.h"

namespace Pellory {

/// The server calls for blocking players. `BlockStore` doesn't change before the server's answer has arrived.
class BlockAPI : public BaseAPI {
public:
    /// Blocks or unblocks a player. Blocking also ends the friendship, and may ask the player for confirmation first.
    /// If the player declines, neither callback runs.
    static void SetBlockedUser(int blockedUserId, bool blocked, RemoteSuccessCallback<> success,
                               RemoteFailureCallback<> failure, bool retry);
    static void IsBlockedUser(int blockedUserId, RemoteSuccessCallback<> success, RemoteFailureCallback<> failure,
                              bool retry);
    static void GetBlockedUsers(RemoteSuccessCallback<> success, RemoteFailureCallback<> failure, bool retry);

private:
    static void SetBlockedUserInternal(int blockedUserId, bool blocked, RemoteSuccessCallback<> success,
                                       RemoteFailureCallback<> failure, bool retry);
};

} // namespace Pellory
