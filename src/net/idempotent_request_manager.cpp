/*
 * Adds an idempotency key to the calls for one client and path, and keeps the key until a call
 * succeeds. A manager remembers a single parameter object with its key, so a call with another
 * object replaces both.
 */
#include "net/idempotent_request_manager.h"

#include "net/remote_client.h"
#include "runtime/random.h"

namespace Nuvo {

IdempotentRequestManager& IdempotentRequestManager::GetInstance(RemoteClient& remoteClient,
                                                                const std::string& remotePath) {
    Ref<IdempotentRequestManager>& manager = remoteClient.idempotentManagers[remotePath];
    if (!manager)
        manager = New<IdempotentRequestManager>(remoteClient, remotePath);
    return *manager;
}

IdempotentRequestManager::IdempotentRequestManager(RemoteClient& remoteClient, std::string remotePath)
    : remoteClient(&remoteClient), remotePath(std::move(remotePath)) {}

void IdempotentRequestManager::PerformRemoteCall(const DictionaryRef& data, RemoteSuccessCallback<> success,
                                                 RemoteFailureCallback<> failure, const RemoteCallOptions& options) {
    // The key goes into a copy, so the caller's dictionary doesn't gain a member. The original is
    // what `GetIdempotencyKey` remembers and compares.
    const DictionaryRef dataWithKey = data.Clone();
    dataWithKey.Set(IDEMPOTENCY_KEY, GetIdempotencyKey(data));
    // After a failure, the key stays. The server may have served the call all the same, and then recognises a
    // repeated call by this key.
    const auto onSuccess = [this, success](const Value& answer) {
        // Cleared before the callback runs, so that a call made inside it with the same object
        // gets a new key.
        ClearIdempotencyKey();
        success(answer);
    };
    remoteClient->PerformRemoteCall(remotePath, dataWithKey, {this, onSuccess}, std::move(failure), options);
}

const std::string& IdempotentRequestManager::GetIdempotencyKey(const DictionaryRef& data) {
    // This compares objects, not contents: a second dictionary with equal members counts as a new
    // call and gets a new key.
    if (!currentParameterData || !currentParameterData->IsSameAs(data)) {
        currentParameterData = data;
        currentIdempotencyKey = Random::Shared().NextUuid();
    }
    return currentIdempotencyKey;
}

void IdempotentRequestManager::ClearIdempotencyKey() {
    currentParameterData.reset();
    currentIdempotencyKey.clear();
}

} // namespace Nuvo
