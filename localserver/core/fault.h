#pragma once

#include "localserver/core/request.h"

namespace LocalServer {

/// A way for a request to go wrong, for tests; see `Server::Inject`.
struct Fault {
    enum class Kind { Delay, Drop, DropInBody, CloseAfterAnswer, Reply };

    /// The request waits until `Server::ReleaseDelayed`. If that is never called, the client's request times out.
    static Fault Delay() { return {Kind::Delay}; }
    /// The connection is cut and the call not served.
    static Fault Drop() { return {Kind::Drop}; }
    /// The call is served, but the connection is cut in the middle of the answer.
    static Fault DropInBody() { return {Kind::DropInBody}; }
    /// The call is served and answered. Then the connection is closed gracefully, like one that has been idle.
    static Fault CloseAfterAnswer() { return {Kind::CloseAfterAnswer}; }
    /// An error answer with the message under "exception".
    static Fault Refuse(const std::string& message, int status = 500) {
        return {Kind::Reply, Reply::Failure(status, message)};
    }
    /// A success whose body is not JSON.
    static Fault Garble() { return Answer(200, "<html>Gateway says hello"); }
    /// Answers with exactly this status and body. On the socket, the body becomes the frame's "response", which is left
    /// out when the body is empty.
    static Fault Answer(int status, std::string body = {}) { return {Kind::Reply, {status, std::move(body)}}; }

    Kind kind;
    Reply reply{};
};

using FaultChoice = std::function<std::optional<Fault>(const Request&)>;

} // namespace LocalServer
