#pragma once

#include "net/client_information_provider.h"
#include "net/remote_callbacks.h"
#include "net/response_hook.h"
#include "observation/simple_observable.h"

#include <deque>

namespace Engine {
class RunningRoutine;
class Routine;
} // namespace Engine

namespace Nuvo {

class AnswerReader;
class IClientInformationProvider;
class IdempotentRequestManager;
class RequestControlFlowManager;
struct HookBatch;
struct RemoteClientConfiguration;
struct RemoteRequestParams;
struct SubscriptionFrame;
struct WebSocketRequestParams;

struct RemoteClientOptions {
    /// Whether to use HTTPS instead of HTTP.
    bool secure = true;
    /// If false, an HTTP call blocks the main thread until the answer has arrived.
    bool async = true;
    /// The timeout of calls and of requests over the WebSocket, in seconds.
    int timeout = 5;
    /// Whether calls may use the WebSocket. Each call must allow this too; see
    /// `RemoteCallOptions::useExistingConnection`.
    bool allowUseExistingConnection = false;
};

/// The answer to `Subscribe` and `Unsubscribe`.
struct SubscriptionResponse : Object {
    static void Describe(Fields<SubscriptionResponse>& fields);

    bool success = false;
};

/// Communicates with the game server. It makes calls, sends requests over the subscription connection (a WebSocket),
/// and passes the members of each answer and push to the response hooks of the stores.
///
/// It may only be used on the main thread. When a call ends, `ProcessResponseActions` runs the success callback or the
/// failure callback, after the hooks of the answer. `Clean` drops the unfinished calls without running a callback.
class RemoteClient : public Object {
public:
    using RemoteCallMiddleWare = Callback<void(const std::string& path, const RemoteParameters& data)>;
    using ErrorMetricCallback = Callback<void(const std::string& url, int status)>;
    using SubscriptionSuccessCallback = RemoteSuccessCallback<Ref<SubscriptionResponse>>;

    static constexpr int WEBSOCKET_HEARTBEAT_INTERVAL = 10;
    static constexpr std::string_view WEBSOCKET_REQUEST_TIMEOUT_ERROR = "Request timed out.";
    static constexpr std::string_view UNREADABLE_ANSWER_ERROR = "The server's answer could not be read.";

    RemoteClient(Ref<RemoteClientConfiguration> hostConfig,
                 Handle<IClientInformationProvider> clientInformationProvider, const RemoteClientOptions& options = {});
    ~RemoteClient() override;

    /// Makes a call to the server. `path` has no leading slash, as in "game/auth/oauth/".
    void PerformRemoteCall(const std::string& path, const RemoteParameters& data = {},
                           RemoteSuccessCallback<> success = {}, RemoteFailureCallback<> failure = {},
                           const RemoteCallOptions& options = {});

    /// Adds a function that runs at the beginning of each `PerformRemoteCall`. If it throws an exception, the call
    /// isn't made.
    void AddRemoteCallPrehook(RemoteCallMiddleWare hook) { prehooks.push_back(std::move(hook)); }
    /// Adds a function that runs after the success or failure callback of each `PerformRemoteCall`.
    void AddRemoteCallPosthook(RemoteCallMiddleWare hook) { posthooks.push_back(std::move(hook)); }

    /// Adds a hook for the member `key`, which is a name or a dotted path:
    ///
    ///     client.AddResponseHook("user", {this, &UserStore::OnUser});
    ///
    /// The owner of this hook is `this`. If the owner already has a hook for the same key, the new one replaces it.
    /// `postDataCallback` receives the same data after the transaction in which the hooks run.
    void AddResponseHook(const std::string& key, ResponseHookCallback dataCallback,
                         ResponseHookCallback postDataCallback = {});
    void AddResponseHookWithRequest(const std::string& key, ResponseHookCallbackWithRequest dataCallback,
                                    ResponseHookCallback postDataCallback = {});
    void RemoveResponseHook(const std::string& key, const Object& caller);
    void ClearResponseHooks(const Object& caller);

    /// Adds a hook for metadata. The server sends it either as the member `key` in the "metadata" of an error answer,
    /// or as the member "__meta_" + `key` of any answer.
    void AddMetaHook(const std::string& key, ResponseHookCallback dataCallback,
                     ResponseHookCallback postDataCallback = {});
    void RemoveMetaHook(const std::string& key, const Object& caller);
    void ClearMetaHooks(const Object& caller);

    /// The observer receives true before the hooks of an answer or a push run, and false after they have run.
    void AddResponseHookTransactionObserver(const ObserverCallback<bool>& observer);
    void RemoveResponseHookTransactionObserver(const ObserverCallback<bool>& observer);
    void ClearResponseHookTransactionObservers();

    /// Runs the hooks for a dictionary immediately, as if the server had sent it.
    void TriggerResponseHooks(const Value& answer, bool meta = false, const std::optional<RequestView>& request = {},
                              bool removeProcessedKeys = false);

    /// Runs the callbacks of the calls that have ended. The client's owner must call this and the next function once a
    /// frame, in this order.
    void ProcessResponseActions();
    void SendReadyRequests();

    void SetRequestFlowManagerEnabled(bool enabled);
    void ResetRequestFlowManager();
    virtual void RemoveIdleConnections() {}
    /// Forgets the calls that ended without a valid answer. If the player then makes the same call again, the server
    /// treats it as a new call, and not as a repetition. Use this function when the latest game state has arrived,
    /// because the player then sees whether the earlier calls have taken effect.
    virtual void ForgetUnansweredCalls() {}

    /// Removes all response hooks, and drops all unfinished calls without running their callbacks.
    ///
    /// An unfinished call holds references to the objects that own its callbacks. If such an object also owns the
    /// client, this is a reference cycle: the object must call `Clean` when it is destroyed, so that its memory is
    /// freed.
    virtual void Clean();

    /// Opens the subscription connection. `onDisconnected` runs when the connection has ended or couldn't be opened.
    /// The client doesn't connect again by itself.
    void Connect(Callback<> onConnected, Callback<> onDisconnected);
    /// Closes the subscription connection if it is open. If `mayReconnect` is false, `Reconnecting` returns false until
    /// the next `Connect`.
    virtual void Disconnect(bool mayReconnect) = 0;
    virtual bool IsSubscribing() const { return false; }
    /// Whether a lost connection should be opened again. True after `Connect`, until `Disconnect(false)` is called.
    bool Reconnecting() const { return isReconnectAllowed; }

    void Subscribe(const std::string& path, const RemoteParameters& data = {}, SubscriptionSuccessCallback success = {},
                   RemoteFailureCallback<> failure = {}, const RemoteCallOptions& options = {});
    /// Leaves a channel. The request always has the option `retry`.
    void Unsubscribe(const std::string& path, const RemoteParameters& data = {},
                     SubscriptionSuccessCallback success = {}, RemoteFailureCallback<> failure = {},
                     RemoteCallOptions options = {});
    void PostWebSocket(const std::string& path, const RemoteParameters& data = {}, RemoteSuccessCallback<> success = {},
                       RemoteFailureCallback<> failure = {}, const RemoteCallOptions& options = {});

    std::string AssembleCompleteUrl(const std::string& path) const;
    std::string AssembleSubscriptionUrl() const;

    const Ref<RemoteClientConfiguration>& HostConfig() const { return hostConfig; }
    IClientInformationProvider& ClientInformationProvider() const { return *clientInformationProvider; }
    bool Secure() const { return options.secure; }
    bool Async() const { return options.async; }
    bool AllowUseExistingConnection() const { return options.allowUseExistingConnection; }
    int AppPort() const;
    int SubscriptionPort() const;

    /// In seconds.
    int HttpTimeout() const { return httpTimeout; }
    void SetHttpTimeout(int seconds) { httpTimeout = seconds; }
    int WebSocketTimeout() const { return webSocketTimeout; }
    void SetWebSocketTimeout(int seconds) { webSocketTimeout = seconds; }

    int ClusterId() const { return clusterId; }
    void SetClusterId(int id) { clusterId = id; }

    /// Additional headers for all calls, and for all requests over the WebSocket. They take precedence over the
    /// language headers.
    Dictionary<std::string, std::string>& CustomHeaders() { return customHeaders; }

    /// Sets a function that runs when a call with `RemoteCallOptions::mustTakeEffectOnce` is delayed, for example a
    /// payment. The first attempt of the call has then failed, and the client will repeat it. This only happens if the
    /// server supports idempotency keys.
    void SetDelayedCallCallback(RemoteCallMiddleWare callback) { onCallDelayed = std::move(callback); }
    /// Sets a function that runs at the end of an HTTP call if the answer to one of its attempts was lost. The server
    /// may have served that attempt.
    void SetLostAnswerCallback(RemoteCallMiddleWare callback) { onAnswerLost = std::move(callback); }

    /// Sets a function that runs when an HTTP call gets no response. It also runs when a request over the WebSocket
    /// times out, or gets an error status without a message.
    void SetRequestErrorMetricCallback(ErrorMetricCallback callback) {
        requestErrorMetricCallback = std::move(callback);
    }

protected:
    virtual void PostHttp(const std::string& path, const RemoteParameters& data, RemoteSuccessCallback<> success,
                          RemoteFailureCallback<> failure, const RemoteCallOptions& options) = 0;
    virtual void OpenConnection() = 0;
    /// Sends a text over the WebSocket. Returns false if the text has to wait for a connection.
    virtual bool SendMessage(const std::string& path, const std::string& message) = 0;

    virtual void OnSubscriptionConnected();
    void OnSubscriptionDisconnected(const std::string& message);
    void OnSubscriptionMessaged(const SubscriptionFrame& frame);
    /// Logs an error of the connection, without closing it.
    void OnSubscriptionError(const std::string& error) const;

    void RunHookBatch(const HookBatch& batch, const std::optional<RequestView>& request = {});

    /// This and the next four functions queue a callback, which `ProcessResponseActions` runs.
    void Succeed(const Ref<RemoteRequestParams>& request, const Value& answer);
    void Fail(const Ref<RemoteRequestParams>& request, const Value& answer, const std::string& message);
    void ReportRequestError(const std::string& url, int status);
    void ReportDelayedCall(const std::string& path, const RemoteParameters& data);
    void ReportLostAnswer(const std::string& path, const RemoteParameters& data);

    /// Returns the headers with the languages of the device and of the game, as far as they are known, and the custom
    /// headers.
    Dictionary<std::string, std::string> CommonHeaders() const;

    const std::string logPrefix;
    const std::shared_ptr<AnswerReader> reader;
    const std::unique_ptr<RequestControlFlowManager> requestControlFlowManager;
    bool isReconnectAllowed = false;

private:
    friend class IdempotentRequestManager;

    template <class... Args>
    Completion<void(Args...)> WithPosthooks(Completion<void(Args...)> callback, std::string_view callbackName,
                                            const std::string& path, const RemoteParameters& data);
    RemoteSuccessCallback<> WithFailureIfUnreadable(RemoteSuccessCallback<> success, RemoteFailureCallback<> failure,
                                                    const std::string& path) const;
    void LogCallbackError(const std::exception& error, std::string_view callbackName, const std::string& path) const;
    void OnRequestDropped(const Ref<RemoteRequestParams>& request, const std::string& message);

    void WebSocketRequest(std::string_view method, const std::string& path, const RemoteParameters& data,
                          RemoteSuccessCallback<> success, RemoteFailureCallback<> failure,
                          const RemoteCallOptions& options);
    /// Cancels earlier requests to join or leave the same channel as `latest`, if they have the option `retry`. The
    /// client could otherwise repeat such a request after `latest`, and so undo `latest`.
    void WithdrawEarlierChannelChanges(WebSocketRequestParams& latest);
    bool SendFrame(const Ref<WebSocketRequestParams>& request, const DictionaryRef& frame);
    void OnResponseFrame(const SubscriptionFrame& frame);
    void CompleteOrRetry(const Ref<WebSocketRequestParams>& request, const SubscriptionFrame& frame);
    void ForgetPending(int id);
    Routine WebSocketTimeoutRoutine();
    Routine WebSocketRetryRoutine();
    void StopWebSocketRoutines();

    Ref<RemoteClientConfiguration> hostConfig;
    Handle<IClientInformationProvider> clientInformationProvider;
    RemoteClientOptions options;
    int httpTimeout;
    int webSocketTimeout;
    int clusterId = 0;
    Dictionary<std::string, std::string> customHeaders;
    ErrorMetricCallback requestErrorMetricCallback;
    RemoteCallMiddleWare onCallDelayed;
    RemoteCallMiddleWare onAnswerLost;

    std::vector<RemoteCallMiddleWare> prehooks;
    std::vector<RemoteCallMiddleWare> posthooks;
    SimpleObservable<bool> hookTransactionObservable;
    std::deque<std::function<void()>> responseActionQueue;
    Dictionary<std::string, Ref<IdempotentRequestManager>> idempotentManagers;

    Callback<> onConnected;
    Callback<> onDisconnected;
    /// WebSocket requests that haven't ended yet. The keys are their ids.
    Dictionary<int, Ref<WebSocketRequestParams>> webSocketRequestParams;
    std::vector<Ref<RunningRoutine>> webSocketRoutines;
};

} // namespace Nuvo
