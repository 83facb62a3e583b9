#pragma once

#include "net/base_api.h"

namespace Pellory {

class AccountDeletionAPI : public BaseAPI {
public:
    /// From then on nothing logs in as this player.
    static void RequestUserAccountDeletion(RemoteSuccessCallback<> success, RemoteFailureCallback<> failure,
                                           bool retry) {
        Call("game/account_deletion/request_user_account_deletion/", {}, success, failure, OverSocket(retry));
    }
};

} // namespace Pellory
