#pragma once

#include "platform/network/http_headers.h"
#include "platform/network/tls_settings.h"
#include "platform/network/url.h"
#include "runtime/time_span.h"

#include <functional>

namespace Engine {

struct WebSocketRequest {
    Url url;
    HttpHeaders headers;
    TlsSettings tls;
    TimeSpan pingInterval;
};

/// These run in order on the network thread and are dropped there: they must hold nothing of the
/// main thread's. `onClosed` comes last and once, also when the connection could not be opened.
struct WebSocketHandlers {
    std::function<void()> onOpen;
    std::function<void(std::string text)> onMessage;
    std::function<void(int code, std::string reason)> onClosed;
};

/// One connection, from its opening to its end. Destroying it cuts the connection.
class WebSocket {
public:
    static constexpr int normalClosure = 1000;
    /// The connection failed, or ended without a close frame.
    static constexpr int abnormalClosure = 1006;

    virtual ~WebSocket() = default;

    /// A text frame. It is dropped unless the connection is open.
    virtual void Send(std::string text) = 0;

    /// Begins a normal closure, after the frames already sent.
    virtual void Close() = 0;
};

} // namespace Engine
