#pragma once

#include "net/remote_callbacks.h"

namespace Nuvo {

class RemoteClient;

/// Makes calls that must not take effect twice. Each call has the parameter "idempotency_key", by which the server
/// recognises a repeated call. To repeat the latest call if no answer has arrived, pass the same `DictionaryRef` object
/// again, so that the call keeps its key.
class IdempotentRequestManager : public Object {
public:
    static constexpr std::string_view IDEMPOTENCY_KEY = "idempotency_key";

    /// Returns the manager for this client and path. It exists as long as the client.
    static IdempotentRequestManager& GetInstance(RemoteClient& remoteClient, const std::string& remotePath);

    IdempotentRequestManager(RemoteClient& remoteClient, std::string remotePath);

    void PerformRemoteCall(const DictionaryRef& data, RemoteSuccessCallback<> success, RemoteFailureCallback<> failure,
                           const RemoteCallOptions& options = {});

    const std::string& GetIdempotencyKey(const DictionaryRef& data);
    void ClearIdempotencyKey();

private:
    Handle<RemoteClient> remoteClient;
    std::string remotePath;
    std::optional<DictionaryRef> currentParameterData;
    std::string currentIdempotencyKey;
};

} // namespace Nuvo
