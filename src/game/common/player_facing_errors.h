#pragma once

#include "net/remote_callbacks.h"

namespace Pellory {

/// As it stands, in an alert; nothing while there is no view manager.
void ShowErrorMessageToPlayer(const std::string& message);

/// For calls that the player began: shows why one failed, then runs `additionalCallback`.
RemoteFailureCallback<> GetPlayerFacingFailureCallback(RemoteFailureCallback<> additionalCallback = {});

/// For what a screen asks for by itself: runs `ask`, a method of the screen, after a while, once however many of its
/// calls fail. An `AwaitedList` does so by itself.
RemoteFailureCallback<> AskAgainLater(const Callback<>& ask);

} // namespace Pellory
