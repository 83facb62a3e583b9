/*
 * Registers the callbacks that handle members of server answers, and runs them. Response and meta
 * hooks share the registry in `reader`, told apart by their `HookKind`. `TriggerResponseHooks` has
 * the reader turn an answer into a batch of hooks with their data, while the WebSocket code passes
 * finished batches straight to `RunHookBatch`. Both ways lead through the same two passes, with
 * the transaction observers notified around the first.
 */
#include "foundation/logging/logging.h"
#include "net/answer_reader.h"
#include "net/remote_client.h"

namespace Nuvo {

void RemoteClient::AddResponseHook(const std::string& key, ResponseHookCallback dataCallback,
                                   ResponseHookCallback postDataCallback) {
    reader->hooks.Add(HookKind::Response, key, {std::move(dataCallback), std::move(postDataCallback)});
}

// These hooks are also of the kind `Response`, so `RemoveResponseHook` and `ClearResponseHooks`
// apply to them as well.
void RemoteClient::AddResponseHookWithRequest(const std::string& key, ResponseHookCallbackWithRequest dataCallback,
                                              ResponseHookCallback postDataCallback) {
    reader->hooks.Add(HookKind::Response, key, {std::move(dataCallback), std::move(postDataCallback)});
}

void RemoteClient::RemoveResponseHook(const std::string& key, const Object& caller) {
    reader->hooks.Remove(HookKind::Response, key, caller);
}

void RemoteClient::ClearResponseHooks(const Object& caller) {
    reader->hooks.RemoveOwnedBy(HookKind::Response, caller);
}

void RemoteClient::AddMetaHook(const std::string& key, ResponseHookCallback dataCallback,
                               ResponseHookCallback postDataCallback) {
    reader->hooks.Add(HookKind::Meta, key, {std::move(dataCallback), std::move(postDataCallback)});
}

void RemoteClient::RemoveMetaHook(const std::string& key, const Object& caller) {
    reader->hooks.Remove(HookKind::Meta, key, caller);
}

void RemoteClient::ClearMetaHooks(const Object& caller) {
    reader->hooks.RemoveOwnedBy(HookKind::Meta, caller);
}

// The observer receives true before the data callbacks of a batch, and false after them, even if
// the batch is empty.
void RemoteClient::AddResponseHookTransactionObserver(const ObserverCallback<bool>& observer) {
    hookTransactionObservable.Observe(observer);
}

void RemoteClient::RemoveResponseHookTransactionObserver(const ObserverCallback<bool>& observer) {
    hookTransactionObservable.RemoveObservation(observer);
}

void RemoteClient::ClearResponseHookTransactionObservers() {
    hookTransactionObservable.ClearObservation();
}

void RemoteClient::TriggerResponseHooks(const Value& answer, bool meta, const std::optional<RequestView>& request,
                                        bool removeProcessedKeys) {
    // The batch is complete before the first callback runs, so an error while reading the answer
    // can't leave a transaction open.
    RunHookBatch(
        reader->hooks.ReadMembersForHooks(answer, meta ? HookKind::Meta : HookKind::Response, removeProcessedKeys),
        request);
}

void RemoteClient::RunHookBatch(const HookBatch& batch, const std::optional<RequestView>& request) {
    // Keeps this client in memory, even if a hook drops the last other reference to it.
    const Ref<RemoteClient> keepAlive = this;
    // Logs an exception instead of passing it on, so that one failing hook neither stops the
    // others nor prevents the notification that ends the transaction.
    const auto runCallback = [&](const ResponseHook& callback, const std::any& data, std::string_view role) {
        try {
            if (callback)
                callback.DoDataCallback(data, request);
        } catch (const std::exception& error) {
            Logging::LogException(error, "{0}: Error triggering {1} on {2}\n{3}\n{4}", logPrefix, role,
                                  TypeName(callback.DataType()), error, StackTraceOf(error));
        }
    };

    // The stores now begin a transaction, so that their observers learn of all changes at once.
    hookTransactionObservable.NotifyObserversSafe(/*inTransaction=*/true);
    for (const auto& [hook, data] : batch.entries)
        runCallback(hook->dataCallback, data, "DataCallback");
    hookTransactionObservable.NotifyObserversSafe(/*inTransaction=*/false);
    // A second loop, so that these callbacks find the whole batch applied. With hooks A and B, the
    // order is: data A, data B, end of the transaction, post A, post B.
    for (const auto& [hook, data] : batch.entries)
        runCallback(hook->postDataCallback, data, "PostDataCallback");
}

} // namespace Nuvo
