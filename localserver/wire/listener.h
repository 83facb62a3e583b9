#pragma once

#include "localserver/wire/certificate.h"
#include "localserver/wire/peers.h"

#include <chrono>
#include <functional>

namespace LocalServer {

/// Accepts HTTPS and secure WebSocket connections on one loopback port, on a thread of its own.
class Listener {
public:
    /// The highest numbers of open HTTPS connections and of open WebSockets. To make room for another one, the listener
    /// closes the one of the same kind that has been silent for longest.
    static constexpr size_t mostConnections = 64;
    static constexpr size_t mostSockets = 256;

    /// Listens on `port`, or on a free port if it is 0. Throws `IoError` if the port can't be used. Closes a connection
    /// that is silent for longer than `longestSilence`, unless it is a WebSocket over which the client has already sent
    /// a frame.
    Listener(int port, const Certificate& certificate, std::unique_ptr<PeerHandler> handler,
             std::chrono::milliseconds longestSilence = std::chrono::minutes(1));
    ~Listener();

    int Port() const;

    /// Runs `action` on the listener's thread and waits until it has ended. Passes on any exception to the caller.
    void RunAndWait(const std::function<void()>& action);

    /// Starts or stops accepting connections. Stopping also cuts all open connections, and new ones are refused. Must
    /// be called on the listener's thread.
    void SetAccepting(bool accepting);

private:
    class Loop;
    std::unique_ptr<Loop> loop;
};

} // namespace LocalServer
