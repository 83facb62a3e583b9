#pragma once

#include "net/remote_callbacks.h"

namespace Pellory {

/// As it stands, in an alert; nothing while there is no view manager.
void ShowErrorMessageToPlayer(const std::string& message);

/// For calls that the player began: shows why one failed, then runs `additionalCallback`.
RemoteFailureCallback<> GetPlayerFacingFailureCallback(RemoteFailureCallback<> additionalCallback = {});

/// For what a screen asks for by itself: runs `ask` again after a while, unless its owner is gone. An `AwaitedList`
/// does so by itself.
RemoteFailureCallback<> AskAgainLater(Callback<> ask);

} // namespace Pellory
