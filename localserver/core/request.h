#pragma once

#include "runtime/value.h"

namespace LocalServer {
using namespace Engine;

using Headers = std::vector<std::pair<std::string, std::string>>;

/// What a client sent: an HTTP call, the opening of its socket, or a frame on that socket.
struct Request {
    /// The path under which the opening of a socket is recorded and can be made to fail.
    static constexpr const char* handshake = "";

    /// "POST", "SUBSCRIBE" or "UNSUBSCRIBE"; "GET" for a handshake.
    std::string method;
    /// Without the leading slash, as in "game/auth/oauth/".
    std::string path;
    Headers headers;
    /// The form or the frame as it arrived.
    std::string body;
    /// A frame's query, or a form's fields as texts; a repeated field is a list.
    ValueDictionary parameters;
    bool overSocket = false;
    /// Empty without a login. A frame has that of its socket's handshake.
    std::string accessToken;
    /// The same for all requests that shared a connection.
    int connectionId = 0;

    /// The first header of that name, whatever its case.
    std::optional<std::string> Header(std::string_view name) const;
};

/// A status and a body, which is JSON unless a test says otherwise.
struct Reply {
    int status = 200;
    std::string body;

    /// An error answer, with its message under "exception" beside any further members.
    static Reply Failure(int status, const std::string& message, const ValueDictionary& members = {});
};

std::string WithoutLeadingSlash(std::string_view path);

/// The fields of a form-encoded body.
ValueDictionary ParseForm(std::string_view body);

} // namespace LocalServer
