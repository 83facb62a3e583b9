/*
 * Declares a thin API object that keeps a handle to the application's remote client and makes its
 * call through it; the callbacks and retrying are optional.
 */
#pragma once

#include "net/base_api.h"

namespace Nuvo {

class RemoteClient;

/// Sends debug information to the game server.
class FeedbackAPI : public Object, public BaseAPI {
public:
    explicit FeedbackAPI(Handle<RemoteClient> remoteClient) : remoteClient(std::move(remoteClient)) {}

    void SendDebugInfo(const std::string& debugInfo, RemoteSuccessCallback<> success = {},
                       RemoteFailureCallback<> failure = {}, bool retry = false);

private:
    Handle<RemoteClient> remoteClient;
};

} // namespace Nuvo
