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
    /// HTTPS rather than HTTP.
    bool secure = true;
    /// If false, an HTTP call blocks until its answer has arrived.
    bool async = true;
    /// Seconds, for both transports.
    int timeout = 5;
    /// Whether any call may travel over the WebSocket.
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

    /// Adds a hook that receives the member `key`, a name or a dotted path, of every answer and push that contains it:
    /// `client.AddResponseHook("user", {this, &UserStore::OnUser})`. A second hook of the same owner for the same key
    /// replaces the first. `postDataCallback` receives the same data after the hooks' transaction has ended.
    void AddResponseHook(const std::string& key, ResponseHookCallback dataCallback,
                         ResponseHookCallback postDataCallback = {});
    void AddResponseHookWithRequest(const std::string& key, ResponseHookCallbackWithRequest dataCallback,
                                    ResponseHookCallback postDataCallback = {});
    void RemoveResponseHook(const std::string& key, const Object& caller);
    void ClearResponseHooks(const Object& caller);

    /// Adds a hook that receives the member `key` from the "metadata" of an error answer, and the member "__meta_" +
    /// `key` of any answer.
    void AddMetaHook(const std::string& key, ResponseHookCallback dataCallback,
                     ResponseHookCallback postDataCallback = {});
    void RemoveMetaHook(const std::string& key, const Object& caller);
    void ClearMetaHooks(const Object& caller);

    /// The observer receives true before the hooks of an answer receive their data, and false after that.
    void AddResponseHookTransactionObserver(const ObserverCallback<bool>& observer);
    void RemoveResponseHookTransactionObserver(const ObserverCallback<bool>& observer);
    void ClearResponseHookTransactionObservers();

    /// Runs the hooks for a dictionary immediately, as if the server had sent it.
    void TriggerResponseHooks(const Value& answer, bool meta = false, const std::optional<RequestView>& request = {},
                              bool removeProcessedKeys = false);

    /// The client's owner calls these two once a frame, in this order.
    void ProcessResponseActions();
    void SendReadyRequests();

    void SetRequestFlowManagerEnabled(bool enabled);
    void ResetRequestFlowManager();
    virtual void RemoveIdleConnections() {}
    /// To be called when the player has seen the current state from the server. Calls that got no answer are then
    /// forgotten: if the player repeats one, it counts as a new call.
    virtual void ForgetUnansweredCalls() {}

    /// Removes all hooks, and drops all unfinished calls without running their callbacks. Callbacks keep their owners
    /// alive, so an object that owns the client and makes calls must call this when it ends.
    virtual void Clean();

    /// Opens the subscription connection. Connecting again after `onDisconnected` is up to the caller.
    void Connect(Callback<> onConnected, Callback<> onDisconnected);
    virtual void Disconnect(bool reconnect) = 0;
    virtual bool IsSubscribing() const { return false; }
    /// Whether the connection should be open. True from `Connect` until `Disconnect(false)`.
    bool Reconnecting() const { return reconnecting; }

    void Subscribe(const std::string& path, const RemoteParameters& data = {}, SubscriptionSuccessCallback success = {},
                   RemoteFailureCallback<> failure = {}, const RemoteCallOptions& options = {});
    /// Always retries, whatever `options.retry` is.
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

    /// The callback runs when a call that is repeated until it is answered has failed for the first time. From then on
    /// until it ends, the client refuses to make the same call again.
    void SetDelayedCallCallback(RemoteCallMiddleWare callback) { onCallDelayed = std::move(callback); }
    /// The callback runs at the end of an HTTP call that the server may have served although an answer to it was lost.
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

    /// These five queue an action that `ProcessResponseActions` runs.
    void Succeed(const Ref<RemoteRequestParams>& request, const Value& answer);
    void Fail(const Ref<RemoteRequestParams>& request, const Value& answer, const std::string& message);
    void ReportRequestError(const std::string& url, int status);
    void ReportDelayedCall(const std::string& path, const RemoteParameters& data);
    void ReportLostAnswer(const std::string& path, const RemoteParameters& data);

    /// The language headers, as far as the languages are known, and the custom headers.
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
    /// Ends the unanswered requests to join or leave the same channel. Otherwise, a retry of them could undo `step`.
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
    /// The WebSocket requests that haven't been answered yet, by id.
    Dictionary<int, Ref<WebSocketRequestParams>> webSocketRequestParams;
    std::vector<Ref<RunningRoutine>> webSocketRoutines;
};

} // namespace Nuvo
