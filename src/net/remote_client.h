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
    /// Otherwise an HTTP call blocks until its answer has arrived.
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

/// The only road to the game server: calls, the hooks through which every answer reaches the stores,
/// and the requests of the subscription connection. A subclass brings the transports.
///
/// It is for the main thread. A call ends with exactly one of its callbacks, in
/// `ProcessResponseActions`, after the hooks of its answer have run.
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

    /// Runs before every call, and stops it by throwing.
    void AddRemoteCallPrehook(RemoteCallMiddleWare hook) { prehooks.push_back(std::move(hook)); }
    /// Runs after the callback of every call.
    void AddRemoteCallPosthook(RemoteCallMiddleWare hook) { posthooks.push_back(std::move(hook)); }

    /// Hears the member at `key`, a name or a dotted path, of every answer and push:
    /// `client.AddResponseHook("user", {this, &UserStore::OnUser})`. An owner has one hook on a key.
    /// `postDataCallback` gets the same data once the transaction of the answer's hooks has ended.
    void AddResponseHook(const std::string& key, ResponseHookCallback dataCallback,
                         ResponseHookCallback postDataCallback = {});
    void AddResponseHookWithRequest(const std::string& key, ResponseHookCallbackWithRequest dataCallback,
                                    ResponseHookCallback postDataCallback = {});
    void RemoveResponseHook(const std::string& key, const Object& caller);
    void ClearResponseHooks(const Object& caller);

    /// Hears `key` in the "metadata" of an error answer, and "__meta_" with `key` in any answer.
    void AddMetaHook(const std::string& key, ResponseHookCallback dataCallback,
                     ResponseHookCallback postDataCallback = {});
    void RemoveMetaHook(const std::string& key, const Object& caller);
    void ClearMetaHooks(const Object& caller);

    /// Hears true before the hooks of an answer and false after them.
    void AddResponseHookTransactionObserver(const ObserverCallback<bool>& observer);
    void RemoveResponseHookTransactionObserver(const ObserverCallback<bool>& observer);
    void ClearResponseHookTransactionObservers();

    /// Feeds a dictionary to the hooks at once, as though the server had sent it.
    void TriggerResponseHooks(const Value& answer, bool meta = false, const std::optional<RequestView>& request = {},
                              bool removeProcessedKeys = false);

    /// The client's owner calls these two once a frame, in this order.
    void ProcessResponseActions();
    void SendReadyRequests();

    void SetRequestFlowManagerEnabled(bool enabled);
    void ResetRequestFlowManager();
    virtual void RemoveIdleConnections() {}
    /// For when the player sees what the server has done. From then on, the same call as one that got no answer is
    /// meant anew.
    virtual void ForgetUnansweredCalls() {}

    /// Drops the hooks, and every call that has not ended without running its callbacks. Those keep
    /// their owners alive, so whoever owns the client and makes calls must do this at its end.
    virtual void Clean();

    /// Opens the subscription connection. Connecting again after `onDisconnected` is up to the caller.
    void Connect(Callback<> onConnected, Callback<> onDisconnected);
    virtual void Disconnect(bool reconnect) = 0;
    virtual bool IsSubscribing() const { return false; }
    /// Whether the connection is wanted: from `Connect` until `Disconnect(false)`.
    bool Reconnecting() const { return reconnecting; }

    void Subscribe(const std::string& path, const RemoteParameters& data = {}, SubscriptionSuccessCallback success = {},
                   RemoteFailureCallback<> failure = {}, const RemoteCallOptions& options = {});
    /// Always with retries.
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

    /// Sent with every request of either transport, in place of any header of the same name.
    Dictionary<std::string, std::string>& CustomHeaders() { return customHeaders; }

    /// Hears when a call that will be sent until it is answered got no answer at first. From then on the same call is
    /// refused until the end.
    void SetDelayedCallCallback(RemoteCallMiddleWare callback) { onCallDelayed = std::move(callback); }
    /// Hears, at its end, of a call over HTTP that may have been served although an answer was lost.
    void SetLostAnswerCallback(RemoteCallMiddleWare callback) { onAnswerLost = std::move(callback); }

    /// Hears of requests that the transport gave up on.
    void SetRequestErrorMetricCallback(ErrorMetricCallback callback) {
        requestErrorMetricCallback = std::move(callback);
    }

protected:
    virtual void PostHttp(const std::string& path, const RemoteParameters& data, RemoteSuccessCallback<> success,
                          RemoteFailureCallback<> failure, const RemoteCallOptions& options) = 0;
    virtual void OpenConnection() = 0;
    /// False when the frame has to wait for a connection.
    virtual bool SendMessage(const std::string& path, const std::string& message) = 0;

    virtual void OnSubscriptionConnected();
    void OnSubscriptionDisconnected(const std::string& message);
    void OnSubscriptionMessaged(const SubscriptionFrame& frame);
    /// Logs an error that leaves it to the transport whether the connection ends.
    void OnSubscriptionError(const std::string& error) const;

    void RunHookBatch(const HookBatch& batch, const std::optional<RequestView>& request = {});

    /// These five queue a response action.
    void Succeed(const Ref<RemoteRequestParams>& request, const Value& answer);
    void Fail(const Ref<RemoteRequestParams>& request, const Value& answer, const std::string& message);
    void ReportRequestError(const std::string& url, int status);
    void ReportDelayedCall(const std::string& path, const RemoteParameters& data);
    void ReportLostAnswer(const std::string& path, const RemoteParameters& data);

    /// The language headers that are known, then the custom ones.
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
    /// So that none of them, tried again, takes back what the step does.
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
    /// Sent and not yet answered, by id.
    Dictionary<int, Ref<WebSocketRequestParams>> webSocketRequestParams;
    std::vector<Ref<RunningRoutine>> webSocketRoutines;
};

} // namespace Nuvo
