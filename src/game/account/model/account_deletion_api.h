#pragma once

#include "net/base_api.h"

namespace Pellory {

class AccountDeletionAPI : public BaseAPI {
public:
    /// Requests the deletion of the player's account. After that, nobody can log in as this player.
    static void RequestUserAccountDeletion(RemoteSuccessCallback<> success, RemoteFailureCallback<> failure,
                                           bool retry) {
        Call("game/account_deletion/request_user_account_deletion/", {}, success, failure, OverSocket(retry));
    }
};

} // namespace Pellory
