/*
 * Passes each API call on to the application's remote client, which is looked up anew for every
 * call, so the API classes hold no client themselves.
 */
#include "net/base_api.h"

#include "app/base_application.h"
#include "net/remote_client.h"

namespace Nuvo {

void BaseAPI::Call(const std::string& path, const RemoteParameters& data, RemoteSuccessCallback<> success,
                   RemoteFailureCallback<> failure, const RemoteCallOptions& options) {
    BaseApplication::Instance().GetRemoteClient().PerformRemoteCall(path, data, std::move(success), std::move(failure),
                                                                    options);
}

} // namespace Nuvo
