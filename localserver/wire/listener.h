#pragma once

#include "localserver/wire/certificate.h"
#include "localserver/wire/peers.h"

#include <chrono>
#include <functional>

namespace LocalServer {

/// Accepts HTTPS and secure WebSocket connections on one loopback port, on a thread of its own.
class Listener {
public:
    /// As many as may be open. Whoever has been silent for longest makes room for another.
    static constexpr size_t mostConnections = 64;
    static constexpr size_t mostSockets = 256;

    /// Port 0 takes a free one. Throws `IoError` when the port cannot be had. A connection that is silent
    /// for too long is closed, unless it has become a socket and spoken there.
    Listener(int port, const Certificate& certificate, std::unique_ptr<PeerHandler> handler,
             std::chrono::milliseconds longestSilence = std::chrono::minutes(1));
    ~Listener();

    int Port() const;

    /// Runs `action` on the listener's thread and waits for it. What it throws is thrown here.
    void Run(const std::function<void()>& action);

    /// Switching off also cuts every connection; new ones are refused. For the listener's thread.
    void SetAccepting(bool accepting);

private:
    class Loop;
    std::unique_ptr<Loop> loop;
};

} // namespace LocalServer
