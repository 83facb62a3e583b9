#pragma once

#include "platform/network/web_socket.h"

#include <memory>

namespace Engine {

/// Opens a real WebSocket connection with Boost.Beast, which runs on the network thread.
std::unique_ptr<WebSocket> OpenBeastWebSocket(WebSocketRequest request, WebSocketHandlers handlers);

} // namespace Engine
