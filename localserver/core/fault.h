#pragma once

#include "localserver/core/request.h"

namespace LocalServer {

/// A way for a request to go wrong, for tests; see `Server::Inject`.
struct Fault {
    enum class Kind { Delay, Drop, DropInBody, CloseAfterAnswer, Reply };

    /// Neither served nor answered until `Server::ReleaseDelayed`; without that, a time-out.
    static Fault Delay() { return {Kind::Delay}; }
    /// The connection is cut and the call not served.
    static Fault Drop() { return {Kind::Drop}; }
    /// The call is served, but the connection is cut in the middle of the answer.
    static Fault DropInBody() { return {Kind::DropInBody}; }
    /// The call is served; then the connection is closed in the orderly way, as an idle one would be.
    static Fault CloseAfterAnswer() { return {Kind::CloseAfterAnswer}; }
    /// An error answer with the message under "exception".
    static Fault Refuse(const std::string& message, int status = 500) {
        return {Kind::Reply, Reply::Failure(status, message)};
    }
    /// A success whose body is not JSON.
    static Fault Garble() { return Answer(200, "<html>Gateway says hello"); }
    /// Exactly this. On the socket the body is the frame's "response", left out when empty.
    static Fault Answer(int status, std::string body = {}) { return {Kind::Reply, {status, std::move(body)}}; }

    Kind kind;
    Reply reply{};
};

using FaultChoice = std::function<std::optional<Fault>(const Request&)>;

} // namespace LocalServer
