#pragma once

#include "net/remote_callbacks.h"

namespace Pellory {

/// Shows the message in an alert. Does nothing if there is no view manager.
void ShowErrorMessageToPlayer(const std::string& message);

/// Returns a failure callback for calls that the player has started. It shows the player why the call has failed, and
/// then runs `additionalCallback`. If the server has refused the call, it also requests the game state.
RemoteFailureCallback<> GetPlayerFacingFailureCallback(RemoteFailureCallback<> additionalCallback = {});

/// Returns a failure callback for calls that the client makes by itself. It runs `repeatCall` some seconds later.
/// After the status 404, it does nothing.
RemoteFailureCallback<> RetryLater(const Callback<>& repeatCall);

} // namespace Pellory
