#pragma once

#include "localserver/core/request.h"

#include <memory>

// The interfaces through which the rest of the server uses the network. All their functions run on the listener's
// thread.

namespace LocalServer {

class Connection {
public:
    virtual ~Connection() = default;

    /// Cuts the connection at once, without closing it properly first.
    virtual void Drop() = 0;
};

/// Sends the answer to one request.
class Responder : public Connection {
public:
    virtual void Respond(const Reply& reply) = 0;
    /// Sends at most the first half of the answer, and then cuts the connection.
    virtual void RespondInPart(const Reply& reply) = 0;
    /// Sends the answer, and then closes the connection gracefully. The answer's headers don't announce this.
    virtual void RespondAndClose(const Reply& reply) = 0;
};

/// An open WebSocket.
class Socket : public Connection {
public:
    /// Sends a frame. Frames are sent in the order of these calls.
    virtual void Send(std::string frame) = 0;
    /// Closes the socket gracefully, after all earlier frames have been sent.
    virtual void Close(int code, std::string reason) = 0;
};

class PeerHandler {
public:
    /// The status of a reply that accepts the handshake of a WebSocket.
    static constexpr int switchingProtocols = 101;

    virtual ~PeerHandler() = default;

    /// Handles an HTTP call or the handshake of a WebSocket. The connection waits for the answer as long as `responder`
    /// exists.
    virtual void OnRequest(Request request, std::shared_ptr<Responder> responder) = 0;

    virtual void OnSocketOpened(const Request& handshake, std::shared_ptr<Socket> socket) = 0;
    virtual void OnFrame(int connectionId, std::string frame) = 0;
    virtual void OnSocketClosed(int connectionId) = 0;

    /// Called several times a second, whether or not clients send anything.
    virtual void OnTick() = 0;
};

} // namespace LocalServer
