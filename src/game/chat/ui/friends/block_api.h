#pragma once

#include "net/base_api.h"

namespace Pellory {

/// The blocking calls. `BlockStore` learns of a change only from the answer.
class BlockAPI : public BaseAPI {
public:
    /// Blocking also ends the friendship, and may ask first. If the player declines, neither callback runs.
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
