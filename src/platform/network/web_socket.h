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

/// These functions run on the network thread, one after the other, and are also destroyed there. So they must not own
/// objects that belong to the main thread.
///
/// `onClosed` runs once, after all others, even if the connection couldn't be opened. If the `WebSocket` is destroyed
/// first, `onClosed` may not run.
struct WebSocketHandlers {
    std::function<void()> onOpen;
    std::function<void(std::string text)> onMessage;
    std::function<void(int code, std::string reason)> onClosed;
};

/// A WebSocket connection. When this object is destroyed, the connection ends at once.
class WebSocket {
public:
    static constexpr int normalClosure = 1000;
    /// The code for a connection that couldn't be opened, or that was lost.
    static constexpr int abnormalClosure = 1006;

    virtual ~WebSocket() = default;

    /// Sends a text frame. Does nothing if the connection isn't open.
    virtual void Send(std::string text) = 0;

    /// Closes the connection normally, after all texts from `Send` have been sent. If that takes too long, ends the
    /// connection without sending the rest.
    virtual void Close() = 0;
};

} // namespace Engine
