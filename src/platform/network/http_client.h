#pragma once

#include "platform/network/http_headers.h"
#include "platform/network/tls_settings.h"
#include "platform/network/url.h"

#include <atomic>
#include <functional>
#include <memory>

namespace Engine {

/// `HttpResponse::error` begins with this text if the TLS handshake has failed, for example because the certificate
/// isn't trusted.
inline constexpr std::string_view tlsErrorText = "Internal TLS error";

struct HttpRequest {
    Url url;
    HttpHeaders headers;
    /// If there is a body, even an empty one, the request is a POST. Otherwise, it is a GET.
    std::optional<std::string> body;
    TlsSettings tls;
    /// How often the request may be sent again if a kept-alive connection closes before the server has responded.
    int resendLimit = 0;
    /// The maximum size of the response with its headers, in bytes. A larger response fails, because it could use up
    /// all memory.
    size_t maxAnswerSize = 256 << 20;
};

enum class HttpOutcome { Finished, Error, Aborted, ConnectionTimedOut, TimedOut };

struct HttpResponse {
    bool HasSuccessStatus() const { return (status >= 200 && status <= 299) || status == 304; }

    HttpOutcome outcome = HttpOutcome::Finished;
    /// Whether the request may have reached the server. False if there was never a connection.
    bool wasSent = true;
    /// The HTTP status code, or 0 if it isn't known.
    int status = 0;
    std::string statusText;
    std::string body;
    /// Why the outcome is `Error`, if this is known. The player may see this text, unless it begins with
    /// `tlsErrorText`.
    std::string error;
    /// Details of the error for the log, if there are any.
    std::string errorDetail;
};

enum class HttpProgress { Connecting, Waiting, Downloading, Ended };

/// A request that an `HttpClient` is sending.
class HttpTransfer {
public:
    virtual ~HttpTransfer() = default;

    HttpProgress Progress() const { return progress; }

    /// Ends the request with this outcome, and closes its connection. Does nothing if the request has already ended.
    virtual void Cancel(HttpOutcome outcome) = 0;

protected:
    std::atomic<HttpProgress> progress = HttpProgress::Connecting;
};

/// Sends requests with HTTP/1.1, and keeps connections open for later requests. It doesn't limit the time of a whole
/// request, so callers must watch the `Clock` and cancel requests that take too long. Soon after the client is
/// destroyed, its remaining requests end without running their handlers.
class HttpClient {
public:
    /// A function that receives the response. It runs at most once, on the network thread, and is also destroyed there.
    /// So it must not own objects that belong to the main thread.
    using Handler = std::function<void(HttpResponse)>;

    virtual ~HttpClient() = default;

    virtual std::shared_ptr<HttpTransfer> Send(HttpRequest request, Handler onEnded) = 0;

    /// Closes the idle connections, after the running requests have ended. Later requests open new connections.
    virtual void CloseIdleConnections() = 0;
};

} // namespace Engine
