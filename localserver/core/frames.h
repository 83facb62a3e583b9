#pragma once

#include "localserver/wire/peers.h"

// Reads and writes frames, the messages on the WebSocket between a client and the server.

namespace LocalServer {

struct RequestFrame {
    Request request;
    /// Answers the request with a response frame that contains the request's id.
    std::shared_ptr<Responder> responder;
};

/// Returns null if the text isn't a valid request frame.
std::optional<RequestFrame> ReadRequestFrame(std::string text, int connectionId, std::shared_ptr<Socket> socket);

std::string PushFrame(const DictionaryRef& payload);

} // namespace LocalServer
