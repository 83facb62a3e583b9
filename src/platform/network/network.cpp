/*
 * Connects the `Network` interface to real sockets, with curl for HTTP and Beast for WebSockets.
 * Callers reach it through a global pointer that can be exchanged.
 */
#include "platform/network/network.h"

#include "platform/network/beast_web_socket.h"
#include "platform/network/curl_http_client.h"

#include <utility>

namespace Engine {
namespace {

class SocketNetwork final : public Network {
public:
    std::unique_ptr<HttpClient> CreateHttpClient() override { return CreateCurlHttpClient(); }

    std::unique_ptr<WebSocket> OpenWebSocket(WebSocketRequest request, WebSocketHandlers handlers) override {
        return OpenBeastWebSocket(std::move(request), std::move(handlers));
    }
};

constinit SocketNetwork socketNetwork;
constinit Network* currentNetwork = &socketNetwork;

} // namespace

Network& Network::Current() {
    return *currentNetwork;
}

// The pointer doesn't own its object, so the new network must stay alive until another one
// replaces it.
Network* Network::SetCurrent(Network* network) {
    return std::exchange(currentNetwork, network);
}

} // namespace Engine
