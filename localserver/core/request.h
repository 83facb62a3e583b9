#pragma once

#include "runtime/value.h"

namespace LocalServer {
using namespace Engine;

using Headers = std::vector<std::pair<std::string, std::string>>;

/// What a client sent: an HTTP call, the opening of its socket, or a frame on that socket.
struct Request {
    /// The path of a request that opens a socket. Tests use it to find such requests and to make them fail.
    static constexpr const char* handshake = "";

    /// "POST", "SUBSCRIBE" or "UNSUBSCRIBE"; "GET" for a handshake.
    std::string method;
    /// Without the leading slash, as in "game/auth/oauth/".
    std::string path;
    Headers headers;
    /// The form or the frame as it arrived.
    std::string body;
    /// The "query" of a frame, or the fields of a form. A form's fields are texts, and a repeated field is a list of
    /// texts.
    ValueDictionary parameters;
    bool overSocket = false;
    /// Empty when the client is not logged in. A frame has the token with which its socket was opened.
    std::string accessToken;
    /// The same for all requests that shared a connection.
    int connectionId = 0;

    /// The first header of that name, ignoring upper and lower case.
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
