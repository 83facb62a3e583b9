/*
 * Manages the client's subscription WebSocket. `OpenConnection` starts a connection, whose
 * handlers run on the network thread and hand their results to the main thread. There, a
 * connection that has opened becomes `webSocket`, and the queued messages go out over it. One that
 * has closed is released, and the loss is reported unless a newer connection is open. Messages
 * sent while `webSocket` is null wait in `messageQueue`.
 */
#include "engine/frame/main_thread.h"
#include "foundation/logging/logging.h"
#include "net/answer_reader.h"
#include "net/client_information_provider.h"
#include "net/http_socket_remote_client.h"
#include "net/remote_client_configuration.h"
#include "platform/network/network.h"

namespace Nuvo {
namespace {

constexpr std::string_view MSG_DISCONNECT_ON_ERROR = "WebSocket closed on error: {0}";

} // namespace

// `isOpen` is false until the open event reaches the main thread, and false again from
// `Disconnect` on, although the object stays in `connections` until its close event is handled.
struct HttpSocketRemoteClient::Connection : Object {
    std::unique_ptr<WebSocket> socket;
    bool isOpen = false;
};

void HttpSocketRemoteClient::OpenConnection() {
    if (openingConnection || IsSubscribing())
        return;

    Engine::WebSocketRequest request{.url = ParseUrl(AssembleSubscriptionUrl()),
                                     .headers = HandshakeHeaders(),
                                     .pingInterval = TimeSpan::FromSeconds(WEBSOCKET_HEARTBEAT_INTERVAL)};
    request.tls = TlsSettingsFor(request.url);

    const auto connection = New<Connection>();
    // The handlers below run on the network thread.
    const auto postToMainThread = [client = Handle(this), connection = Handle<Connection>(connection)](auto action) {
        // Neither handle keeps its object in memory. Both are checked on the main thread, because
        // the client or the connection may have gone while the action was waiting.
        MainThread::Post([client, connection, action = std::move(action)] {
            if (client && connection)
                action(*client.Lock(), connection.Lock());
        });
    };
    using Client = HttpSocketRemoteClient;
    WebSocketHandlers handlers;
    handlers.onOpen = [postToMainThread] {
        postToMainThread(
            [](Client& client, const auto& openedConnection) { client.InternalWebSocketOnOpen(openedConnection); });
    };
    // The shared `reader` is captured by itself, so parsing on the network thread doesn't touch
    // the client. A text that yields no frame is dropped here.
    handlers.onMessage = [postToMainThread, reader = reader](const std::string& text) {
        if (std::optional<SubscriptionFrame> frame = reader->ReadFrame(text))
            postToMainThread(
                [frame = std::move(*frame)](Client& client, const auto&) { client.OnSubscriptionMessaged(frame); });
    };
    handlers.onClosed = [postToMainThread](int code, const std::string& reason) {
        postToMainThread([=](Client& client, const auto& closedConnection) {
            client.InternalWebSocketOnClosed(closedConnection, code, reason);
        });
    };

    connection->socket = Network::Current().OpenWebSocket(std::move(request), std::move(handlers));
    // The handlers don't keep the connection in memory, so this set does.
    connections.Add(connection);
    openingConnection = connection;
}

HttpHeaders HttpSocketRemoteClient::HandshakeHeaders() const {
    const IClientInformationProvider& provider = ClientInformationProvider();
    const std::string authorization = Format("MAC id={0}", provider.AccessToken());

    HttpHeaders headers;
    headers.Set("Authorization", authorization);
    headers.Set("PloverAuthToken", authorization);
    headers.Set("Channel-Id", ToText(provider.ChannelId()));
    headers.Set("Client-Version", provider.Version());
    headers.Set("Client-Id", provider.ClientId());
    headers.Set("Game-Id", HostConfig()->gameIdString);
    headers.Set("Cluster-Id", ToText(ClusterId()));
    // Servers refuse an empty "Host" header, so it is only set if there is a value. Otherwise, the WebSocket sends the
    // host of the URL.
    if (const std::string& host = HostConfig()->subscriptionServerHostHeader; !host.empty())
        headers.Set("Host", host);
    if (const std::string language = provider.Locale(); !language.empty())
        headers.Set("Application-Language", language);
    return headers;
}

void HttpSocketRemoteClient::Disconnect(bool mayReconnect) {
    if (!mayReconnect)
        isReconnectAllowed = false;
    const Ref<Connection> connection = std::exchange(webSocket, nullptr);
    if (connection && connection->isOpen) {
        // From here on, `IsSubscribing` returns false without waiting for the close event.
        // `InternalWebSocketOnClosed` removes the connection from the set when that event arrives.
        connection->isOpen = false;
        connection->socket->Close();
    }
}

bool HttpSocketRemoteClient::IsSubscribing() const {
    return webSocket && webSocket->isOpen;
}

bool HttpSocketRemoteClient::SendMessage(const std::string& path, const std::string& message) {
    if (webSocket) {
        webSocket->socket->Send(message);
        return true;
    }
    Logging::LogWarning("{0}: WebSocket Error: WebSocket is not initialized; message will be queued.\nRequest Uri: {1}",
                        logPrefix, path);
    // When the queue is full, the oldest message makes room. With a limit of 3 and a, b, c
    // waiting, adding d leaves b, c, d.
    if (messageQueue.size() >= MAX_MESSAGE_QUEUE_SIZE)
        messageQueue.pop_front();
    messageQueue.push_back({path, message});
    return false;
}

void HttpSocketRemoteClient::OnSubscriptionConnected() {
    // The queue is emptied before the loop, so a message that `SendMessage` has to queue again
    // doesn't change the container being iterated.
    for (const auto& [path, message] : std::exchange(messageQueue, {}))
        SendMessage(path, message);
    RemoteClient::OnSubscriptionConnected();
}

void HttpSocketRemoteClient::InternalWebSocketOnOpen(const Ref<Connection>& connection) {
    openingConnection = nullptr;
    connection->isOpen = true;
    // This must precede `OnSubscriptionConnected`, or `SendMessage` would put the waiting messages
    // back into the queue.
    webSocket = connection;
    OnSubscriptionConnected();
}

void HttpSocketRemoteClient::InternalWebSocketOnClosed(const Ref<Connection>& connection, int code,
                                                       const std::string& reason) {
    // The attempt ended before the connection opened. Clearing this lets `OpenConnection` start
    // another.
    if (openingConnection == connection)
        openingConnection = nullptr;
    connection->isOpen = false;
    connections.Remove(connection);

    // `IsSubscribing` says whether a connection is open. The closed one no longer counts, so this must be a newer one.
    const bool hasNewerConnection = IsSubscribing();
    // For example, A is disconnected, B opens, and then A's close event arrives. B must stay in
    // `webSocket`, and no disconnection is reported.
    if (hasNewerConnection)
        return;
    // While this is null, messages wait for the next connection.
    webSocket = nullptr;
    if (code == WebSocket::normalClosure)
        return OnSubscriptionDisconnected(Format("[NormalClosure] {0}", reason));
    // An empty reason gives "WebSocket closed on error: Server Side Exception".
    OnSubscriptionDisconnected(Format(MSG_DISCONNECT_ON_ERROR, reason.empty() ? "Server Side Exception" : reason));
}

} // namespace Nuvo
