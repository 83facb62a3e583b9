#pragma once

#include "platform/network/http_client.h"
#include "platform/network/web_socket.h"

namespace Engine {

/// Creates HTTP clients and WebSocket connections. The current network uses real sockets, unless a test has replaced
/// it. Only for the main thread.
class Network {
public:
    virtual ~Network() = default;

    static Network& Current();

    virtual std::unique_ptr<HttpClient> CreateHttpClient() = 0;
    virtual std::unique_ptr<WebSocket> OpenWebSocket(WebSocketRequest request, WebSocketHandlers handlers) = 0;

protected:
    /// Replaces the current network. Returns the previous one.
    static Network* SetCurrent(Network* network);
};

} // namespace Engine
