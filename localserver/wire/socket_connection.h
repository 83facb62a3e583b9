#pragma once

#include "localserver/wire/peers.h"

#include <boost/beast/core/tcp_stream.hpp>
#include <boost/beast/http/message.hpp>
#include <boost/beast/http/string_body.hpp>
#include <boost/beast/ssl/ssl_stream.hpp>

#include <chrono>

// This header is slow to compile, so only the listener's files include it.

namespace LocalServer {

using TlsStream = boost::beast::ssl_stream<boost::beast::tcp_stream>;
using HttpRequest = boost::beast::http::request<boost::beast::http::string_body>;

/// The client at the other end of an HTTPS connection or a WebSocket. When an HTTPS connection becomes a WebSocket, it
/// keeps its `Peer`.
struct Peer {
    using Moment = std::chrono::steady_clock::time_point;

    std::weak_ptr<Connection> connection;
    bool hasSocket = false;
    /// Since when the client has been silent. If there are too many connections of one kind (HTTPS or WebSocket), the
    /// server closes the one that has been silent for longest. A client that waits for an answer over HTTPS has
    /// `Moment::max()`, so its connection is closed last. A new WebSocket has `Moment::min()` until its first frame, so
    /// it is closed first.
    Moment silentSince;
};

/// Accepts the upgrade to a WebSocket. Closes the connection if the client's first frame doesn't arrive within the time
/// limit that the caller has set for `stream`.
void OpenSocket(TlsStream stream, const HttpRequest& upgrade, Request handshake, PeerHandler& handler,
                std::shared_ptr<Peer> peer);

} // namespace LocalServer
