#pragma once

#include "platform/network/http_client.h"
#include "platform/network/web_socket.h"

namespace Engine {

/// Where all connections come from: real sockets, unless a test has put another in their place.
/// For the main thread.
class Network {
public:
    virtual ~Network() = default;

    static Network& Current();

    virtual std::unique_ptr<HttpClient> CreateHttpClient() = 0;
    virtual std::unique_ptr<WebSocket> OpenWebSocket(WebSocketRequest request, WebSocketHandlers handlers) = 0;

protected:
    /// Returns the one before.
    static Network* SetCurrent(Network* network);
};

} // namespace Engine
