/*
 * Serves HTTPS on the loopback address and passes each request to a `PeerHandler`, which answers
 * through the `Responder` it is given. `Loop` owns the acceptor, the timers and the thread on
 * which their handlers run. Each accepted socket becomes an `HttpConnection`, which goes from the
 * TLS handshake to reading a request, to the reply, and back to reading. A reply that switches
 * protocols hands the TLS stream over to a WebSocket instead. `PeerList` watches both kinds of
 * connection, so that the most silent one can make way for a new one.
 */
#include "localserver/wire/listener.h"

#include "localserver/wire/socket_connection.h"
#include "runtime/console.h"
#include "runtime/format.h"

#include <boost/asio/executor_work_guard.hpp>
#include <boost/asio/post.hpp>
#include <boost/asio/steady_timer.hpp>
#include <boost/asio/write.hpp>
#include <boost/beast/core/flat_buffer.hpp>
#include <boost/beast/http/read.hpp>
#include <boost/beast/websocket/rfc6455.hpp>

#include <future>
#include <thread>

namespace LocalServer {
namespace {

namespace asio = boost::asio;
namespace beast = boost::beast;
namespace http = beast::http;
using Tcp = asio::ip::tcp;

constexpr std::chrono::milliseconds pauseBeforeAccepting(200);
constexpr std::chrono::milliseconds timeBetweenTicks{100};

// Holds weak pointers, so being listed doesn't keep a peer alive.
class PeerList {
public:
    void Add(const std::shared_ptr<Peer>& peer) { peers.push_back(peer); }

    /// Makes room for another WebSocket if `hasSocket` is true, or else for another HTTPS connection. If there are
    /// already `maxCount` of them, closes the one with the earliest `silentSince`. So silent clients can't use up the
    /// process's file descriptors.
    void MakeRoom(bool hasSocket, size_t maxCount) {
        // `maxCount` must be above zero, since the search for the minimum needs at least one peer.
        // With a limit of 3 and three peers of this kind, one is dropped and the newcomer is the
        // third again. A peer that waits for an answer has the latest possible `silentSince`, so
        // it is chosen only if no other is left.
        std::vector<std::shared_ptr<Peer>> sameKind = ConnectedPeers();
        std::erase_if(sameKind, [&](const auto& peer) { return peer->hasSocket != hasSocket; });
        if (sameKind.size() >= maxCount)
            Drop(**std::ranges::min_element(sameKind, {}, [](const auto& peer) { return peer->silentSince; }));
    }

    void DropAll() {
        for (const auto& peer : ConnectedPeers())
            Drop(*peer);
    }

private:
    std::vector<std::shared_ptr<Peer>> ConnectedPeers() {
        // Must come before the locks, because callers use the returned pointers without a check
        // for null. It also keeps the list from growing with every connection ever made.
        std::erase_if(peers, [](const auto& peer) { return peer.expired(); });
        std::vector<std::shared_ptr<Peer>> connected;
        for (const auto& peer : peers)
            connected.push_back(peer.lock());
        return connected;
    }

    static void Drop(const Peer& peer) {
        if (const auto connection = peer.connection.lock())
            connection->Drop();
    }

    std::vector<std::weak_ptr<Peer>> peers;
};

std::string HeadersOf(const Reply& reply) {
    const std::string reason(http::obsolete_reason(http::int_to_status(reply.status)));
    return Format("HTTP/1.1 {0} {1}\r\nContent-Type: application/json\r\nContent-Length: {2}\r\n\r\n", reply.status,
                  reason, reply.body.size());
}

/// An HTTPS connection. It reads one request after the other until it is closed.
class HttpConnection final : public Responder, public std::enable_shared_from_this<HttpConnection> {
public:
    // Nothing owns a connection permanently. The handler of each pending operation holds `self`,
    // and so does the `PeerHandler` while it prepares an answer. When the last of these references
    // goes, the connection is destroyed and its socket closes.
    HttpConnection(TlsStream stream, int id, std::chrono::milliseconds longestSilence, PeerHandler& handler,
                   PeerList& peers)
        : stream(std::move(stream)), id(id), longestSilence(longestSilence), handler(handler), peers(peers) {}

    // Can't be part of the constructor, because `weak_from_this` and `shared_from_this` work only
    // once a `shared_ptr` owns the object.
    void Start() {
        peer->connection = weak_from_this();
        // Room is made before the new peer is added, so the peer doesn't count towards the limit
        // itself.
        peers.MakeRoom(/*hasSocket=*/false, Listener::mostConnections);
        peers.Add(peer);
        LimitSilence();
        stream->async_handshake(asio::ssl::stream_base::server,
                                [this, self = shared_from_this()](beast::error_code error) {
                                    if (!error)
                                        ReadRequest();
                                });
    }

    void Respond(const Reply& reply) override {
        // Both sides must agree: if the request didn't ask for a WebSocket, even a reply with this
        // status is written as an ordinary one.
        const bool opensSocket =
            reply.status == PeerHandler::switchingProtocols && beast::websocket::is_upgrade(message);
        if (!opensSocket)
            return Write(HeadersOf(reply) + reply.body, message.keep_alive());
        LimitSilence();
        peers.MakeRoom(/*hasSocket=*/true, Listener::mostSockets);
        TlsStream socketStream = std::move(*stream);
        // Moving from the optional leaves it engaged. The reset makes `Drop` do nothing from here
        // on, as the stream now belongs to the WebSocket.
        stream.reset();
        OpenSocket(std::move(socketStream), message, ToRequest(), handler, peer);
    }

    // Announces the full length but sends only half of the body, then closes. For a body of 11
    // bytes, the header says 11 and 5 bytes follow. An empty body still makes a complete reply.
    void RespondInPart(const Reply& reply) override {
        Write(HeadersOf(reply) + reply.body.substr(0, reply.body.size() / 2), /*keepAlive=*/false);
    }

    void RespondAndClose(const Reply& reply) override {
        beast::error_code ignored;
        // Unlike `Write`, this returns only when the reply has been sent or has failed. An error
        // needs no handling, since the connection is closed in either case.
        asio::write(*stream, asio::buffer(HeadersOf(reply) + reply.body), ignored);
        LimitSilence();
        stream->async_shutdown([this, self = shared_from_this()](beast::error_code) { Drop(); });
    }

    // Closes the TCP socket without a TLS shutdown. Pending operations then fail, and their
    // handlers release the connection.
    void Drop() override {
        if (stream)
            stream->next_layer().close();
    }

private:
    /// Makes the stream's next operation fail if it takes longer than `longestSilence`.
    void LimitSilence() {
        // The deadline stays in force until it is set again, so this must be called before each
        // new operation. Otherwise the time left over from the previous one would apply.
        stream->next_layer().expires_after(longestSilence);
        peer->silentSince = std::chrono::steady_clock::now();
    }

    void ReadRequest() {
        // Fields and body of the previous request must not remain when the next one is read into
        // the same object.
        message = {};
        LimitSilence();
        http::async_read(*stream, inbox, message, [this, self = shared_from_this()](beast::error_code error, size_t) {
            // A client that waits for an answer doesn't count as silent.
            peer->silentSince = Peer::Moment::max();
            if (!error)
                handler.OnRequest(ToRequest(), self);
        });
    }

    // Only one reply may be under way at a time, because a second call would replace `outgoing`
    // while it is being sent.
    void Write(std::string text, bool keepAlive) {
        outgoing = std::move(text);
        LimitSilence();
        asio::async_write(*stream, asio::buffer(outgoing),
                          [this, keepAlive, self = shared_from_this()](beast::error_code error, size_t) {
                              if (keepAlive && !error)
                                  ReadRequest();
                              else
                                  Drop();
                          });
    }

    Request ToRequest() const {
        Request request{.method = std::string(message.method_string()),
                        .path = WithoutLeadingSlash(std::string(message.target())),
                        .body = message.body(),
                        .parameters = ParseForm(message.body()),
                        .overSocket = beast::websocket::is_upgrade(message),
                        .connectionId = id};
        for (const auto& field : message)
            request.headers.emplace_back(field.name_string(), field.value());
        // The token is what follows the scheme: "Bearer id=abc" gives "abc", and for a WebSocket
        // so does "MAC id=abc". With any other prefix, no token is set.
        const std::string_view scheme = request.overSocket ? "MAC id=" : "Bearer id=";
        if (const std::string authorization(message[http::field::authorization]); authorization.starts_with(scheme))
            request.accessToken = authorization.substr(scheme.size());
        return request;
    }

    /// Null once the connection has become a WebSocket.
    std::optional<TlsStream> stream;
    int id;
    std::chrono::milliseconds longestSilence;
    PeerHandler& handler;
    PeerList& peers;
    std::shared_ptr<Peer> peer = std::make_shared<Peer>();
    // Kept between requests, because a read may already have fetched the first bytes of the next
    // one.
    beast::flat_buffer inbox;
    // Must stay unchanged until the reply, which still looks up in it whether to keep the
    // connection open or to upgrade it.
    HttpRequest message;
    std::string outgoing;
};

} // namespace

class Listener::Loop {
public:
    // Binds the port before the thread starts. If the port is taken, the `IoError` reaches the
    // caller while there is no thread to join yet, and after a success `Port` is already right.
    Loop(int port, const Certificate& certificate, std::unique_ptr<PeerHandler> handler,
         std::chrono::milliseconds longestSilence)
        : port(port), longestSilence(longestSilence), handler(std::move(handler)) {
        tls.use_certificate_chain_file(certificate.file);
        tls.use_private_key(asio::buffer(certificate.key), asio::ssl::context::pem);
        SetAccepting(true);
        ScheduleTick();
        thread = std::thread([this] {
            const auto work = asio::make_work_guard(io);
            // Goes on after an exception, which `RunAndLogErrors` logs. `io.run()` returns only when the listener is
            // destroyed.
            while (!RunAndLogErrors(/*context=*/nullptr, [this] { io.run(); })) {
            }
        });
    }

    ~Loop() {
        // The thread must have ended before the members that its handlers use are destroyed.
        io.stop();
        thread.join();
    }

    int Port() const { return port; }

    // An exception from `action` travels through the future and is thrown again in the calling
    // thread.
    void RunAndWait(const std::function<void()>& action) {
        // On the loop's own thread, waiting would block the very thread that has to run the task.
        if (io.get_executor().running_in_this_thread())
            return action();
        const auto task = std::make_shared<std::packaged_task<void()>>(action);
        std::future<void> done = task->get_future();
        asio::post(io, [task] { (*task)(); });
        done.get();
    }

    void SetAccepting(bool accepting) {
        // Binds the port in any case. If the server doesn't listen on it, the port refuses connections, and no other
        // program can take it.
        Bind();
        // A retry that is still waiting would otherwise start a second chain of accepts beside the
        // one below.
        pause.cancel();
        if (accepting) {
            acceptor.listen();
            AcceptNext();
        } else {
            peers.DropAll();
        }
    }

private:
    void ScheduleTick() {
        ticker.expires_after(timeBetweenTicks);
        ticker.async_wait([this](beast::error_code) {
            // The next tick is scheduled first, so an exception from `OnTick` doesn't end the
            // ticking.
            ScheduleTick();
            handler->OnTick();
        });
    }

    void Bind() {
        // Replacing the acceptor closes the old one, which frees the port for `bind` and aborts a
        // pending accept.
        acceptor = Tcp::acceptor(io, Tcp::v4());
        acceptor.set_option(Tcp::acceptor::reuse_address(true));
        beast::error_code error;
        acceptor.bind({asio::ip::address_v4::loopback(), static_cast<uint16_t>(port)}, error);
        if (error)
            throw IoError(Format("Cannot listen on port {0}: {1}", Port(), error.message()));
        // If `port` was 0, the system has chosen a free one. Storing it makes later calls bind the
        // same port again.
        port = acceptor.local_endpoint().port();
    }

    void AcceptNext() {
        // An accept is aborted when `Bind` replaces the acceptor. It gets `invalid_argument` if it
        // starts on a socket that is bound but doesn't listen.
        acceptor.async_accept([this](beast::error_code error, Tcp::socket socket) {
            // The listener has stopped accepting connections.
            if (error == asio::error::operation_aborted || error == asio::error::invalid_argument)
                return;
            if (error)
                return AcceptLater();
            StartConnection(std::move(socket));
            AcceptNext();
        });
    }

    void StartConnection(Tcp::socket socket) {
        beast::error_code ignored;
        // Sends small replies at once instead of collecting them. A failure only costs speed, so
        // it is ignored.
        socket.set_option(Tcp::no_delay(true), ignored);
        std::make_shared<HttpConnection>(TlsStream(std::move(socket), tls), ++lastConnectionId, longestSilence,
                                         *handler, peers)
            ->Start();
    }

    /// Waits a moment before accepting again. When the process has no file descriptors left, every attempt fails at
    /// once, which would keep the thread busy.
    void AcceptLater() {
        pause.expires_after(pauseBeforeAccepting);
        pause.async_wait([this](beast::error_code error) {
            if (!error)
                AcceptNext();
        });
    }

    // Atomic because `Port` may be called from other threads.
    std::atomic<int> port;
    std::chrono::milliseconds longestSilence;
    asio::ssl::context tls{asio::ssl::context::tls_server};
    asio::io_context io;
    Tcp::acceptor acceptor{io};
    asio::steady_timer pause{io};
    asio::steady_timer ticker{io};
    PeerList peers;
    int lastConnectionId = 0;
    /// Declared after `io`, so that it is destroyed first. It holds connections, which need `io`.
    std::unique_ptr<PeerHandler> handler;
    std::thread thread;
};

Listener::Listener(int port, const Certificate& certificate, std::unique_ptr<PeerHandler> handler,
                   std::chrono::milliseconds longestSilence)
    : loop(std::make_unique<Loop>(port, certificate, std::move(handler), longestSilence)) {}

// Defined here because destroying the `unique_ptr` needs the complete type `Loop`.
Listener::~Listener() = default;

int Listener::Port() const {
    return loop->Port();
}

void Listener::RunAndWait(const std::function<void()>& action) {
    loop->RunAndWait(action);
}

void Listener::SetAccepting(bool accepting) {
    loop->SetAccepting(accepting);
}

} // namespace LocalServer
