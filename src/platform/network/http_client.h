#pragma once

#include "platform/network/http_headers.h"
#include "platform/network/tls_settings.h"
#include "platform/network/url.h"

#include <atomic>
#include <functional>
#include <memory>

namespace Engine {

/// The start of the error text of a failed handshake or an untrusted certificate.
inline constexpr std::string_view tlsErrorText = "Internal TLS error";

struct HttpRequest {
    Url url;
    HttpHeaders headers;
    /// Makes it a POST, even when empty; without one it is a GET.
    std::optional<std::string> body;
    TlsSettings tls;
    /// How often it may be sent again when a kept-alive connection closes before any answer.
    int resendLimit = 0;
    /// In bytes, with its headers. A longer one fails, or it could fill the machine's memory.
    size_t maxAnswerSize = 256 << 20;
};

enum class HttpOutcome { Finished, Error, Aborted, ConnectionTimedOut, TimedOut };

struct HttpResponse {
    bool HasSuccessStatus() const { return (status >= 200 && status <= 299) || status == 304; }

    HttpOutcome outcome = HttpOutcome::Finished;
    /// Otherwise no connection came about, and nothing of the request has left.
    bool wasSent = true;
    /// 0 when no status line arrived.
    int status = 0;
    std::string statusText;
    std::string body;
    /// Why the outcome is `Error`, when that is known, in words that a player may read.
    std::string error;
    /// The same for the log, if there is more to say.
    std::string errorDetail;
};

enum class HttpProgress { Connecting, Waiting, Downloading, Ended };

/// A request under way.
class HttpTransfer {
public:
    virtual ~HttpTransfer() = default;

    HttpProgress Progress() const { return progress; }

    /// Ends it with that outcome and shuts its connection, unless it has ended already.
    virtual void Cancel(HttpOutcome outcome) = 0;

protected:
    std::atomic<HttpProgress> progress = HttpProgress::Connecting;
};

/// HTTP/1.1 over kept-alive connections. It has no time-outs: callers watch the `Clock` and cancel.
/// Destroying it abandons its transfers.
class HttpClient {
public:
    /// Runs once, on the network thread, and is dropped there: it must hold nothing of the main thread's.
    using Handler = std::function<void(HttpResponse)>;

    virtual ~HttpClient() = default;

    virtual std::shared_ptr<HttpTransfer> Send(HttpRequest request, Handler onEnded) = 0;

    /// No later request uses a connection that is open now.
    virtual void CloseIdleConnections() = 0;
};

} // namespace Engine
