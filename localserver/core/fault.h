#pragma once

#include "localserver/core/request.h"

namespace LocalServer {

/// A way in which a request fails, for tests; see `Server::Inject`.
struct Fault {
    enum class Kind { Delay, Drop, DropInBody, CloseAfterAnswer, FixedReply };

    /// The request waits until `Server::ReleaseDelayed`. If that is never called, the client's request times out.
    static Fault Delay() { return {Kind::Delay}; }
    /// The connection is cut, and the call isn't served.
    static Fault Drop() { return {Kind::Drop}; }
    /// The call is served, but the connection is cut before the whole answer has been sent.
    static Fault DropInBody() { return {Kind::DropInBody}; }
    /// The call is served and answered. Then the connection is closed gracefully, like one that has been idle.
    static Fault CloseAfterAnswer() { return {Kind::CloseAfterAnswer}; }
    /// The call isn't served. The client receives an error answer with the message under "exception".
    static Fault Refuse(const std::string& message, int status = 500) {
        return {Kind::FixedReply, Reply::Failure(status, message)};
    }
    /// The call isn't served. The client receives an answer with a success status, but its body isn't JSON.
    static Fault Garble() { return Answer(200, "<html>Gateway says hello"); }
    /// The call isn't served. The client receives exactly this status and body. If the call came over the WebSocket,
    /// the body becomes the member "response" of the answer's frame. An empty body is left out.
    static Fault Answer(int status, std::string body = {}) { return {Kind::FixedReply, {status, std::move(body)}}; }

    Kind kind;
    Reply reply{};
};

using FaultChoice = std::function<std::optional<Fault>(const Request&)>;

} // namespace LocalServer
