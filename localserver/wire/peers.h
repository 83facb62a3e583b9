#pragma once

#include "localserver/core/request.h"

#include <memory>

// What the rest of the server sees of the network. All of it is for the listener's thread.

namespace LocalServer {

class Connection {
public:
    virtual ~Connection() = default;

    /// Cuts the connection without a word.
    virtual void Drop() = 0;
};

/// Where the answer to one request goes.
class Responder : public Connection {
public:
    virtual void Respond(const Reply& reply) = 0;
    /// Cuts the connection half-way through the answer.
    virtual void RespondInPart(const Reply& reply) = 0;
    /// Closes the connection in the orderly way after an answer that gave no notice of it.
    virtual void RespondAndClose(const Reply& reply) = 0;
};

/// An open WebSocket.
class Socket : public Connection {
public:
    /// Frames leave in the order given.
    virtual void Send(std::string frame) = 0;
    /// Closes in the orderly way, after the frames already given.
    virtual void Close(int code, std::string reason) = 0;
};

class PeerHandler {
public:
    /// The status of a reply to a handshake that opens the socket.
    static constexpr int switchingProtocols = 101;

    virtual ~PeerHandler() = default;

    /// An HTTP call or a handshake. The connection waits for as long as the responder is kept.
    virtual void OnRequest(Request request, std::shared_ptr<Responder> responder) = 0;

    virtual void OnSocketOpened(const Request& handshake, std::shared_ptr<Socket> socket) = 0;
    virtual void OnFrame(int connectionId, std::string frame) = 0;
    virtual void OnSocketClosed(int connectionId) = 0;

    /// Several times a second, whatever the clients do.
    virtual void OnTick() = 0;
};

} // namespace LocalServer
