#pragma once

#include "localserver/wire/peers.h"

#include <boost/beast/core/tcp_stream.hpp>
#include <boost/beast/http/message.hpp>
#include <boost/beast/http/string_body.hpp>
#include <boost/beast/ssl/ssl_stream.hpp>

#include <chrono>

// Slow to compile, so only for the listener.

namespace LocalServer {

using TlsStream = boost::beast::ssl_stream<boost::beast::tcp_stream>;
using HttpRequest = boost::beast::http::request<boost::beast::http::string_body>;

/// Whoever is at the other end. It lives as long as the connection.
struct Visitor {
    using Moment = std::chrono::steady_clock::time_point;

    std::weak_ptr<Connection> connection;
    bool hasSocket = false;
    /// Never while it waits for an answer, and always while it has said nothing over its socket.
    Moment silentSince;
};

/// Answers an upgrade request and goes on as a WebSocket, which lives until it closes. It is closed when nothing comes
/// before the stream expires.
void OpenSocket(TlsStream stream, const HttpRequest& upgrade, Request handshake, PeerHandler& handler,
                std::shared_ptr<Visitor> visitor);

} // namespace LocalServer
