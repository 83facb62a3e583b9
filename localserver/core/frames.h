#pragma once

#include "localserver/wire/peers.h"

// The frames of the subscription socket.

namespace LocalServer {

struct RequestFrame {
    Request request;
    /// Answers with a response frame that carries the request's id.
    std::shared_ptr<Responder> responder;
};

/// Null when the text is not a request frame.
std::optional<RequestFrame> ReadRequestFrame(std::string text, int connectionId, std::shared_ptr<Socket> socket);

std::string PushFrame(const ValueDictionary& payload);

} // namespace LocalServer
