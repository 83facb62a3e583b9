#pragma once

#include "platform/network/web_socket.h"

#include <memory>

namespace Engine {

/// The real WebSocket: Boost.Beast on the network thread.
std::unique_ptr<WebSocket> OpenBeastWebSocket(WebSocketRequest request, WebSocketHandlers handlers);

} // namespace Engine
