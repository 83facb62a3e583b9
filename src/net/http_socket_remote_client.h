#pragma once

#include "net/remote_client.h"
#include "runtime/time_span.h"

namespace Engine {
class HttpClient;
class HttpHeaders;
class HttpTransfer;
struct HttpRequest;
struct HttpResponse;
struct TlsSettings;
struct Url;
} // namespace Engine

namespace Nuvo {

class HttpRequestTracker;
struct HttpAnswer;

/// A remote client that uses `Network::Current()`. It sends a call as a form-encoded HTTP POST request, or over the
/// WebSocket if this is allowed. Subscriptions and pushes always use the WebSocket.
class HttpSocketRemoteClient : public RemoteClient {
public:
    /// How many messages may wait for a WebSocket connection. If there are more, the oldest are dropped.
    static constexpr size_t MAX_MESSAGE_QUEUE_SIZE = 20;

    HttpSocketRemoteClient(Ref<RemoteClientConfiguration> hostConfig,
                           Handle<IClientInformationProvider> clientInformationProvider,
                           const RemoteClientOptions& options = {});
    ~HttpSocketRemoteClient() override;

    void Disconnect(bool mayReconnect) override;
    bool IsSubscribing() const override;
    void RemoveIdleConnections() override;
    void ForgetUnansweredCalls() override { unansweredCalls.Clear(); }
    void Clean() override;

protected:
    void PostHttp(const std::string& path, const RemoteParameters& data, RemoteSuccessCallback<> success,
                  RemoteFailureCallback<> failure, const RemoteCallOptions& options) override;
    void OpenConnection() override;
    bool SendMessage(const std::string& path, const std::string& message) override;
    void OnSubscriptionConnected() override;

private:
    struct HttpRequestParams;
    struct Connection;

    struct QueuedMessage {
        std::string path;
        std::string message;
    };

    struct UnansweredCall {
        std::string key;
        TimeSpan time;
        std::string path;
        bool mustTakeEffectOnce;
    };

    Url ParseUrl(const std::string& text) const;
    TlsSettings TlsSettingsFor(const Url& url) const;

    /// Returns the idempotency key for the call. If `unansweredCalls` contains the same call, takes that entry out and
    /// uses its key. Otherwise, creates a new key.
    std::string IdempotencyKeyFor(HttpRequestParams& call);
    void RememberUnanswered(HttpRequestParams& call);
    void ForgetCallsUndoneBy(const HttpRequestParams& call);
    bool IsAlreadyBeingRepeated(HttpRequestParams& call) const;
    HttpRequest GetRemoteRequest(const HttpRequestParams& call) const;
    std::shared_ptr<HttpTransfer> SendHttpRequest(const Ref<HttpRequestParams>& call, HttpRequest request);
    void OnAttemptEnded(const Ref<HttpRequestParams>& call, const HttpAnswer& answer);
    void Repeat(const Ref<HttpRequestParams>& call);
    void OnAnswered(const Ref<HttpRequestParams>& call, const HttpAnswer& answer);
    std::string LogAndDescribeFailure(const RemoteRequestParams& call, const HttpResponse& response) const;
    Routine RetryRequest(Handle<HttpRequestParams> call);

    HttpHeaders HandshakeHeaders() const;
    void InternalWebSocketOnOpen(const Ref<Connection>& connection);
    void InternalWebSocketOnClosed(const Ref<Connection>& connection, int code, const std::string& reason);

    std::unique_ptr<HttpClient> http;
    Ref<HttpRequestTracker> requestTracker;
    /// The calls that have been sent and haven't ended yet. The network thread only has handles to them.
    HashSet<Ref<HttpRequestParams>> calls;
    const std::string idempotencyKeyPrefix;
    int keyCount = 0;
    /// Recent calls that ended without a valid answer. The server may have served them. The keys of the dictionary are
    /// request hashes.
    Dictionary<std::string, UnansweredCall> unansweredCalls;

    /// All WebSocket connections that aren't closed yet, including those that are still opening.
    HashSet<Ref<Connection>> connections;
    /// The latest connection that was opened. Null before the first one, and after it was closed.
    Ref<Connection> webSocket;
    Handle<Connection> openingConnection;
    std::deque<QueuedMessage> messageQueue;
};

} // namespace Nuvo
