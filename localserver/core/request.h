#pragma once

#include "runtime/value.h"

namespace LocalServer {
using namespace Engine;

using Headers = std::vector<std::pair<std::string, std::string>>;

/// A request from a client: an HTTP call, the opening of its WebSocket, or a message on the WebSocket.
struct Request {
    /// The path of a request that opens a socket. Tests use it to find such requests and to make them fail.
    static constexpr const char* handshake = "";

    /// "POST", "SUBSCRIBE" or "UNSUBSCRIBE"; "GET" for a handshake.
    std::string method;
    /// Without the leading slash, as in "game/auth/oauth/".
    std::string path;
    Headers headers;
    /// The content of the request, before it is parsed. Over HTTP, it consists of form-encoded parameters. On the
    /// WebSocket, it is a JSON text.
    std::string body;
    /// The parameters of the call. Over HTTP, each parameter is a text, or a list of texts if it was sent several
    /// times. On the WebSocket, a parameter can be any JSON value.
    DictionaryRef parameters;
    bool overSocket = false;
    /// Empty if the client isn't logged in. If the request came over the WebSocket, this is the token with which the
    /// WebSocket was opened.
    std::string accessToken;
    /// Identifies the connection on which the request arrived.
    int connectionId = 0;

    /// Returns the first header with this name. Upper and lower case count as the same.
    std::optional<std::string> Header(std::string_view name) const;
};

/// The status and the body of an answer. The body is JSON, unless a test needs another one.
struct Reply {
    int status = 200;
    std::string body;

    /// Returns an error answer that has the message under "exception", and also contains `members`.
    static Reply Failure(int status, const std::string& message, const DictionaryRef& members = {});
};

std::string WithoutLeadingSlash(std::string_view path);

/// Returns the fields of a form-encoded body.
DictionaryRef ParseForm(std::string_view body);

} // namespace LocalServer
