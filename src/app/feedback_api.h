#pragma once

#include "net/base_api.h"

namespace Nuvo {

class RemoteClient;

/// Reports unexpected errors to the developers.
class FeedbackAPI : public Object, public BaseAPI {
public:
    explicit FeedbackAPI(Handle<RemoteClient> remoteClient) : remoteClient(std::move(remoteClient)) {}

    void SendDebugInfo(const std::string& debugInfo, RemoteSuccessCallback<> success = {},
                       RemoteFailureCallback<> failure = {}, bool retry = false);

private:
    Handle<RemoteClient> remoteClient;
};

} // namespace Nuvo
