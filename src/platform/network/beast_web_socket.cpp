/*
 * Runs WebSocket connections on the network thread, while the object that the main thread holds
 * only posts commands to it. Opening is a chain of steps: name lookup, TCP connection, TLS if the
 * stream is secure, then the HTTP upgrade. `Then` links the steps and stops the chain after an
 * error or once the connection has ended. An open connection runs a read loop, a queue of outgoing
 * texts and a ping timer side by side, and they share `state`. Failures, timeouts and normal
 * closing all lead to `End`, which takes effect only once.
 */
#include "platform/network/beast_web_socket.h"

#include "platform/network/network_thread.h"

#include <boost/asio/connect.hpp>
#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/ssl.hpp>
#include <boost/asio/steady_timer.hpp>
#include <boost/beast/core/buffers_to_string.hpp>
#include <boost/beast/core/flat_buffer.hpp>
#include <boost/beast/websocket.hpp>
#include <boost/beast/websocket/ssl.hpp>

#include <deque>
#include <thread>

namespace Engine {
namespace {

namespace asio = boost::asio;
namespace beast = boost::beast;
namespace websocket = beast::websocket;
using asio::ip::tcp;
using beast::error_code;
using TlsStream = asio::ssl::stream<tcp::socket>;

// One limit for the whole way from the name lookup to the upgrade, because the timer isn't set
// again before `OnOpened`.
constexpr std::chrono::seconds openTimeout(20);
constexpr std::chrono::seconds closeTimeout(5);
/// The connection ends if the server hasn't reacted to this many pings.
constexpr int maxUnansweredPings = 3;

/// Makes the TLS handshake check the certificate and the name of the server. Returns false if the name can't be set.
bool RequireCertificate(TlsStream& stream, const WebSocketRequest& request) {
    SSL* ssl = stream.native_handle();
    const std::string& name = request.tls.serverName.empty() ? request.url.host : request.tls.serverName;

    SSL_set_verify(ssl, SSL_VERIFY_PEER, nullptr);
    // Allows the trusted certificate to be any certificate in the server's chain, and not only a self-signed root. HTTP
    // requests allow this, too.
    X509_VERIFY_PARAM_set_flags(SSL_get0_param(ssl), X509_V_FLAG_PARTIAL_CHAIN);
    // Certificates list IP addresses apart from DNS names, so a numeric host needs its own check.
    // It also sends no server name, since TLS only allows DNS names there. If `serverName` is set,
    // the name check below applies even to a numeric host.
    if (request.tls.serverName.empty() && request.url.HasNumericHost())
        return X509_VERIFY_PARAM_set1_ip_asc(SSL_get0_param(ssl), name.c_str());
    return SSL_set1_host(ssl, name.c_str()) && SSL_set_tlsext_host_name(ssl, name.c_str());
}

/// A WebSocket connection. After its constructor, only the network thread uses it.
template <class Stream>
class Connection : public std::enable_shared_from_this<Connection<Stream>> {
public:
    // The parameter `request` has been moved from when `MakeStream` runs, so the certificate comes
    // from the member. This needs `request` to be declared before `stream`.
    Connection(asio::io_context& context, WebSocketRequest request, WebSocketHandlers handlers)
        : request(std::move(request)), handlers(std::move(handlers)), timer(context),
          stream(MakeStream(context, this->request.tls.certificate)) {}

    void Open(const std::shared_ptr<asio::io_context>& context) {
        EndAfter(openTimeout, WebSocket::abnormalClosure, "Connection timed out");
        // Asks the name server on another thread, because it may take long to respond. Nothing waits for that thread,
        // so it owns everything that it uses.
        std::thread([context, url = request.url, weak = this->weak_from_this()] {
            // This call blocks. Its result is posted back, so that only the network thread touches
            // the connection. If the connection is gone by then, `lock` fails and the result is
            // dropped. If it has timed out, `ContinueAfter` returns false.
            error_code error;
            const auto addresses = tcp::resolver(*context).resolve(url.host, std::to_string(url.port), error);
            post(*context, [=] {
                if (const auto self = weak.lock(); self && self->ContinueAfter(error))
                    self->Connect(addresses);
            });
        }).detach();
    }

    void Send(std::string text) {
        // Texts are dropped without a report before the connection is open and after `Close`.
        if (state != State::Open)
            return;
        outbox.push_back(std::move(text));
        // Beast allows only one write at a time. The text being written stays at the front, so a
        // size of 1 means that nothing was being written. With a size of 2 or more, `OnWritten`
        // gets to the new text later.
        if (outbox.size() == 1)
            WriteNext();
    }

    void Close() {
        if (state == State::Opening)
            End(WebSocket::normalClosure, /*reason=*/{});
        if (state != State::Open)
            return;
        // Must come before `EndAfter`, which remembers the current state and does nothing if it
        // differs later. Setting the timer also cancels the wait for the next ping.
        state = State::Closing;
        EndAfter(closeTimeout, WebSocket::normalClosure, /*reason=*/{});
        // If texts are still queued, a write is running, and `WriteNext` starts the closing
        // handshake after the last of them.
        if (outbox.empty())
            WriteNext();
    }

    void Abandon() {
        handlers.onClosed = nullptr;
        End(WebSocket::abnormalClosure, /*reason=*/{});
    }

private:
    enum class State { Opening, Open, Closing, Ended };

    static constexpr bool isSecure = std::is_same_v<Stream, TlsStream>;

    static websocket::stream<Stream, false> MakeStream(asio::io_context& context, const std::string& certificate) {
        if constexpr (isSecure) {
            // OpenSSL counts the references to its context, and the stream holds one, so this
            // local object may go away.
            asio::ssl::context tls(asio::ssl::context::tls_client);
            // The error can be ignored, because the handshake fails if there is no trusted certificate.
            error_code ignored;
            if (certificate.empty())
                tls.set_default_verify_paths(ignored);
            else
                tls.add_certificate_authority(asio::buffer(certificate), ignored);
            return websocket::stream<Stream, false>(context, tls);
        } else {
            return websocket::stream<Stream, false>(context);
        }
    }

    auto Self() { return this->shared_from_this(); }
    tcp::socket& Socket() { return beast::get_lowest_layer(stream); }

    /// Returns a handler for the end of an operation. If the operation has failed, the handler ends the connection.
    /// Otherwise, it calls `next`, unless the connection has already ended.
    auto Then(void (Connection::*next)()) {
        // `self` keeps the connection alive while the operation runs. The unnamed parameters take
        // whatever else Beast or Asio passes, such as a byte count.
        return [self = Self(), next](error_code error, auto&&...) {
            if (self->ContinueAfter(error))
                (self.get()->*next)();
        };
    }

    /// If an operation has failed, ends the connection. Returns false if the connection has ended.
    bool ContinueAfter(error_code error) {
        // A close frame from the server explains the error best, so its code and reason come
        // first. During closing, any other error counts as a normal end. After `End`, cancelled
        // operations arrive here with an error too, but `End` then ignores them.
        if (const websocket::close_reason& closeReason = stream.reason(); error && closeReason)
            End(closeReason.code, std::string(closeReason.reason.data(), closeReason.reason.size()));
        else if (error && state == State::Closing)
            EndNormally();
        else if (error)
            End(WebSocket::abnormalClosure, error.message());
        return state != State::Ended;
    }

    void Connect(const tcp::resolver::results_type& addresses) {
        asio::async_connect(Socket(), addresses, Then(&Connection::StartTls));
    }

    void StartTls() {
        error_code ignored;
        Socket().set_option(tcp::no_delay(true), ignored);
        if constexpr (!isSecure)
            Upgrade();
        else if (RequireCertificate(stream.next_layer(), request))
            stream.next_layer().async_handshake(TlsStream::client, Then(&Connection::Upgrade));
        else
            End(WebSocket::abnormalClosure, "Cannot check the server's name");
    }

    void Upgrade() {
        // The stream belongs to this connection, so the plain `this` can't outlive it. `set`
        // replaces a header of the same name, so the last of several equal names wins.
        stream.set_option(websocket::stream_base::decorator([this](websocket::request_type& upgrade) {
            for (const auto& [name, value] : request.headers)
                upgrade.set(name, value);
        }));
        const std::string target = request.url.path.empty() ? "/" : request.url.path;
        stream.async_handshake(request.url.Authority(), target, Then(&Connection::OnOpened));
    }

    void OnOpened() {
        state = State::Open;
        stream.auto_fragment(false);
        // Beast calls this for pings, pongs and close frames, but only during a read. `Read` must
        // therefore always be pending for the count to be reset.
        stream.control_callback([this](websocket::frame_type, beast::string_view) { unansweredPings = 0; });
        handlers.onOpen();
        // Uses the same timer as the opening timeout, and so cancels it.
        SchedulePing();
        Read();
    }

    void Read() { stream.async_read(inbox, Then(&Connection::OnRead)); }

    void OnRead() {
        std::string text = beast::buffers_to_string(inbox.data());
        const bool isText = stream.got_text();
        // The text has been copied and its type noted before this, because the next read reuses
        // the buffer and changes what `got_text` returns.
        inbox.clear();
        unansweredPings = 0;
        Read();
        // Binary messages are ignored, but they have still reset the count of unanswered pings.
        if (isText)
            handlers.onMessage(std::move(text));
    }

    void WriteNext() {
        if (!outbox.empty())
            stream.async_write(asio::buffer(outbox.front()), Then(&Connection::OnWritten));
        else if (state == State::Closing)
            stream.async_close(websocket::close_code::normal, Then(&Connection::EndNormally));
    }

    void OnWritten() {
        // Only now, because the write used the text's memory without copying it.
        outbox.pop_front();
        WriteNext();
    }

    void SchedulePing() {
        constexpr int64_t ticksPerMicrosecond = TimeSpan::ticksPerMillisecond / 1000;
        timer.expires_after(std::chrono::microseconds(request.pingInterval.Ticks() / ticksPerMicrosecond));
        timer.async_wait([self = Self()](error_code cancelled) {
            if (!cancelled && self->state == State::Open)
                self->Ping();
        });
    }

    void Ping() {
        // With a silent server, the first three expiries raise the count to 1, 2 and 3. The fourth
        // finds 3 and ends the connection, four intervals after it opened.
        if (unansweredPings >= maxUnansweredPings)
            return End(WebSocket::abnormalClosure, "The server stopped answering");
        ++unansweredPings;
        // Beast allows only one ping at a time. If the last one is still stuck, none is sent, but
        // the interval counts as unanswered, so a blocked connection ends as well.
        if (!isPinging) {
            isPinging = true;
            stream.async_ping({}, Then(&Connection::OnPinged));
        }
        SchedulePing();
    }

    void OnPinged() { isPinging = false; }

    /// Ends the connection after a delay, unless the state has changed by then.
    void EndAfter(std::chrono::seconds delay, int code, std::string reason) {
        timer.expires_after(delay);
        timer.async_wait([self = Self(), stateAtStart = state, code, reason = std::move(reason)](error_code cancelled) {
            if (!cancelled && self->state == stateAtStart)
                self->End(code, reason);
        });
    }

    void EndNormally() { End(WebSocket::normalClosure, /*reason=*/{}); }

    void End(int code, std::string reason) {
        if (state == State::Ended)
            return;
        // Set first, so that the operations that closing the socket cancels find the connection
        // ended and don't go on.
        state = State::Ended;
        error_code ignored;
        Socket().close(ignored);
        timer.cancel();
        // Emptying `handlers` frees what they captured once the last call returns, even if
        // cancelled operations still hold the connection.
        if (const WebSocketHandlers lastHandlers = std::exchange(handlers, {}); lastHandlers.onClosed)
            lastHandlers.onClosed(code, std::move(reason));
    }

    WebSocketRequest request;
    WebSocketHandlers handlers;
    asio::steady_timer timer;
    websocket::stream<Stream, false> stream;
    beast::flat_buffer inbox;
    // Adding to the end of a deque doesn't move its elements, so the text being written stays in
    // place.
    std::deque<std::string> outbox;
    State state = State::Opening;
    int unansweredPings = 0;
    bool isPinging = false;
};

/// The object with which the main thread controls a `Connection`.
template <class Stream>
class BeastWebSocket final : public WebSocket {
public:
    BeastWebSocket(WebSocketRequest request, WebSocketHandlers handlers)
        : connection(std::make_shared<Connection<Stream>>(thread->Context(), std::move(request), std::move(handlers))) {
        post(thread->Context(),
             [connection = connection, context = thread->ShareContext()] { connection->Open(context); });
    }

    ~BeastWebSocket() override {
        // Moves the reference instead of copying it, so that the main thread doesn't destroy the
        // connection.
        post(thread->Context(), [connection = std::move(connection)] { connection->Abandon(); });
    }

    void Send(std::string text) override {
        post(thread->Context(),
             [connection = connection, text = std::move(text)]() mutable { connection->Send(std::move(text)); });
    }

    void Close() override {
        post(thread->Context(), [connection = connection] { connection->Close(); });
    }

private:
    // Declared before `connection`, whose initialization already uses it.
    std::shared_ptr<NetworkThread> thread = NetworkThread::Share();
    std::shared_ptr<Connection<Stream>> connection;
};

} // namespace

std::unique_ptr<WebSocket> OpenBeastWebSocket(WebSocketRequest request, WebSocketHandlers handlers) {
    if (request.url.IsSecure())
        return std::make_unique<BeastWebSocket<TlsStream>>(std::move(request), std::move(handlers));
    return std::make_unique<BeastWebSocket<tcp::socket>>(std::move(request), std::move(handlers));
}

} // namespace Engine
