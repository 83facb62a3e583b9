/*
 * Sends one text to the game server as the debug_info parameter, and leaves the handling of the
 * answer to the caller's callbacks.
 */
#include "app/feedback_api.h"

#include "net/remote_client.h"

namespace Nuvo {

void FeedbackAPI::SendDebugInfo(const std::string& debugInfo, RemoteSuccessCallback<> success,
                                RemoteFailureCallback<> failure, bool retry) {
    remoteClient->PerformRemoteCall("game/feedback/debug_info/", {{"debug_info", debugInfo}}, success, failure,
                                    {.retry = retry, .useExistingConnection = true});
}

} // namespace Nuvo
