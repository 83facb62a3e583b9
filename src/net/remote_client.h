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
    /// If false, an HTTP call blocks until its answer has arrived.
    bool async = true;
    /// The timeout in seconds, both over HTTP and over the WebSocket.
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

/// All communication with the game server goes through this class: calls, requests over the subscription connection (a
/// WebSocket), and the response hooks that pass the members of every answer to the stores. Subclasses implement the
/// transports.
///
/// It may only be used on the main thread. Each call ends with exactly one of its two callbacks.
/// `ProcessResponseActions` runs it, after the hooks of the answer.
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

    /// `path` has no leading slash: "game/auth/oauth/".
    void PerformRemoteCall(const std::string& path, const RemoteParameters& data = {},
                           RemoteSuccessCallback<> success = {}, RemoteFailureCallback<> failure = {},
                           const RemoteCallOptions& options = {});

    /// Adds a hook that runs before every call. If it throws, the call isn't made.
    void AddRemoteCallPrehook(RemoteCallMiddleWare hook) { prehooks.push_back(std::move(hook)); }
    /// Adds a hook that runs after the callback of every call.
    void AddRemoteCallPosthook(RemoteCallMiddleWare hook) { posthooks.push_back(std::move(hook)); }

    /// Adds a hook for the member `key`, which is a name or a dotted path:
    ///
    ///     client.AddResponseHook("user", {this, &UserStore::OnUser});
    ///
    /// If the owner already has a hook for this key, the new one replaces it. `postDataCallback` receives the same data
    /// after the transaction in which the hooks run.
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

    /// The observer is called with true before the hooks of an answer run, and with false after they have run.
    void AddResponseHookTransactionObserver(const ObserverCallback<bool>& observer);
    void RemoveResponseHookTransactionObserver(const ObserverCallback<bool>& observer);
    void ClearResponseHookTransactionObservers();

    /// Runs the hooks for a dictionary immediately, as if the server had sent it.
    void TriggerResponseHooks(const Value& answer, bool meta = false, const std::optional<RequestView>& request = {},
                              bool removeProcessedKeys = false);

    /// The client's owner calls this and the next function once a frame, in this order.
    void ProcessResponseActions();
    void SendReadyRequests();

    void SetRequestFlowManagerEnabled(bool enabled);
    void ResetRequestFlowManager();
    virtual void RemoveIdleConnections() {}
    /// Must be called when the player has seen the current state from the server. The client then forgets the calls
    /// that got no answer. If the player repeats one of them, it counts as a new call.
    virtual void ForgetUnansweredCalls() {}

    /// Removes all hooks, and drops all unfinished calls without running their callbacks. An unfinished call keeps the
    /// owners of its callbacks alive. If such an owner also owns the client, it must call this function when it ends.
    virtual void Clean();

    /// Opens the subscription connection. After `onDisconnected`, the caller has to connect again.
    void Connect(Callback<> onConnected, Callback<> onDisconnected);
    virtual void Disconnect(bool reconnect) = 0;
    virtual bool IsSubscribing() const { return false; }
    /// Whether the connection should be open. True from `Connect` until `Disconnect(false)`.
    bool Reconnecting() const { return reconnecting; }

    void Subscribe(const std::string& path, const RemoteParameters& data = {}, SubscriptionSuccessCallback success = {},
                   RemoteFailureCallback<> failure = {}, const RemoteCallOptions& options = {});
    /// Repeats a failed request even if `options.retry` is not set.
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

    /// Further headers for all requests, over HTTP and the WebSocket. They take precedence over the language headers.
    Dictionary<std::string, std::string>& CustomHeaders() { return customHeaders; }

    /// Some calls are repeated until they are answered. The callback runs when the first attempt of such a call has
    /// failed. From then until the call ends, the client refuses to make the same call again.
    void SetDelayedCallCallback(RemoteCallMiddleWare callback) { onCallDelayed = std::move(callback); }
    /// The callback runs at the end of an HTTP call if an answer to it was lost, so that the server may have served it.
    void SetLostAnswerCallback(RemoteCallMiddleWare callback) { onAnswerLost = std::move(callback); }

    /// The callback runs for each request that has failed without an error answer from the server.
    void SetRequestErrorMetricCallback(ErrorMetricCallback callback) {
        requestErrorMetricCallback = std::move(callback);
    }

protected:
    virtual void PostHttp(const std::string& path, const RemoteParameters& data, RemoteSuccessCallback<> success,
                          RemoteFailureCallback<> failure, const RemoteCallOptions& options) = 0;
    virtual void OpenConnection() = 0;
    /// Returns false if the message has to wait for a connection.
    virtual bool SendMessage(const std::string& path, const std::string& message) = 0;

    virtual void OnSubscriptionConnected();
    void OnSubscriptionDisconnected(const std::string& message);
    void OnSubscriptionMessaged(const SubscriptionFrame& frame);
    /// Logs an error of the connection, without closing it.
    void OnSubscriptionError(const std::string& error) const;

    void RunHookBatch(const HookBatch& batch, const std::optional<RequestView>& request = {});

    /// This and the next four functions queue an action that `ProcessResponseActions` runs.
    void Succeed(const Ref<RemoteRequestParams>& request, const Value& answer);
    void Fail(const Ref<RemoteRequestParams>& request, const Value& answer, const std::string& message);
    void ReportRequestError(const std::string& url, int status);
    void ReportDelayedCall(const std::string& path, const RemoteParameters& data);
    void ReportLostAnswer(const std::string& path, const RemoteParameters& data);

    /// Returns the headers for the languages, as far as they are known, and the custom headers.
    Dictionary<std::string, std::string> CommonHeaders() const;

    const std::string logPrefix;
    const std::shared_ptr<AnswerReader> reader;
    const std::unique_ptr<RequestControlFlowManager> requestControlFlowManager;
    bool reconnecting = false;

private:
    friend class IdempotentRequestManager;

    template <class... Args>
    Completion<void(Args...)> FollowedByPosthooks(Completion<void(Args...)> callback, std::string_view outcome,
                                                  const std::string& path, const RemoteParameters& data);
    RemoteSuccessCallback<> FailingWhenUnreadable(RemoteSuccessCallback<> success, RemoteFailureCallback<> failure,
                                                  const std::string& path) const;
    void LogCallbackError(const std::exception& error, std::string_view outcome, const std::string& path) const;
    void OnRequestDropped(const Ref<RemoteRequestParams>& request, const std::string& message);

    void WebSocketRequest(std::string_view method, const std::string& path, const RemoteParameters& data,
                          RemoteSuccessCallback<> success, RemoteFailureCallback<> failure,
                          const RemoteCallOptions& options);
    /// `step` joins or leaves a channel. This ends earlier unanswered requests to join or leave the same channel.
    /// Otherwise, a retry of such a request could undo `step`.
    void WithdrawStepsBefore(WebSocketRequestParams& step);
    bool SendFrame(const Ref<WebSocketRequestParams>& request, const ValueDictionary& frame);
    void OnResponseFrame(const SubscriptionFrame& frame);
    void Settle(const Ref<WebSocketRequestParams>& request, const SubscriptionFrame& frame);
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
    /// The WebSocket requests that haven't been answered yet. The keys are their ids.
    Dictionary<int, Ref<WebSocketRequestParams>> webSocketRequestParams;
    std::vector<Ref<RunningRoutine>> webSocketRoutines;
};

} // namespace Nuvo
