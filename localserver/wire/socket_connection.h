#pragma once

#include "localserver/wire/peers.h"

#include <boost/beast/core/tcp_stream.hpp>
#include <boost/beast/http/message.hpp>
#include <boost/beast/http/string_body.hpp>
#include <boost/beast/ssl/ssl_stream.hpp>

// Slow to compile, so only for the listener.

namespace LocalServer {

using TlsStream = boost::beast::ssl_stream<boost::beast::tcp_stream>;
using HttpRequest = boost::beast::http::request<boost::beast::http::string_body>;

/// Answers an upgrade request and goes on as a WebSocket, which lives until it closes.
std::weak_ptr<Connection> OpenSocket(TlsStream stream, const HttpRequest& upgrade, Request handshake,
                                     PeerHandler& handler);

} // namespace LocalServer
