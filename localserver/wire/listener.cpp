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
constexpr std::chrono::milliseconds tick{100};

class ConnectionList {
public:
    void Add(std::weak_ptr<Connection> connection) {
        std::erase_if(connections, [](const auto& other) { return other.expired(); });
        connections.push_back(std::move(connection));
    }

    void DropAll() {
        for (const auto& weak : std::exchange(connections, {})) {
            if (const auto connection = weak.lock())
                connection->Drop();
        }
    }

private:
    std::vector<std::weak_ptr<Connection>> connections;
};

std::string HeadOf(const Reply& reply) {
    const std::string reason(http::obsolete_reason(http::int_to_status(reply.status)));
    return Format("HTTP/1.1 {0} {1}\r\nContent-Type: application/json\r\nContent-Length: {2}\r\n\r\n", reply.status,
                  reason, reply.body.size());
}

/// Reads one request at a time, for as long as the client keeps the connection.
class HttpConnection final : public Responder, public std::enable_shared_from_this<HttpConnection> {
public:
    HttpConnection(TlsStream stream, int id, std::chrono::milliseconds longestSilence, PeerHandler& handler,
                   ConnectionList& connections)
        : stream(std::move(stream)), id(id), longestSilence(longestSilence), handler(handler),
          connections(connections) {}

    using Moment = std::chrono::steady_clock::time_point;

    /// Since when the client is waited for; never while it waits for an answer.
    Moment SilentSince() const { return silentSince; }

    void Start() {
        LimitSilence();
        stream->async_handshake(asio::ssl::stream_base::server,
                                [this, self = shared_from_this()](beast::error_code error) {
                                    if (!error)
                                        ReadRequest();
                                });
    }

    void Respond(const Reply& reply) override {
        if (reply.status != PeerHandler::switchingProtocols || !beast::websocket::is_upgrade(message))
            return Write(HeadOf(reply) + reply.body, message.keep_alive());
        stream->next_layer().expires_never();
        connections.Add(OpenSocket(*std::exchange(stream, std::nullopt), message, ToRequest(), handler));
    }

    void RespondInPart(const Reply& reply) override {
        Write(HeadOf(reply) + reply.body.substr(0, reply.body.size() / 2), false);
    }

    void RespondAndClose(const Reply& reply) override {
        beast::error_code ignored;
        asio::write(*stream, asio::buffer(HeadOf(reply) + reply.body), ignored);
        LimitSilence();
        stream->async_shutdown([this, self = shared_from_this()](beast::error_code) { Drop(); });
    }

    void Drop() override {
        if (stream)
            stream->next_layer().close();
    }

private:
    /// The stream's next operation fails when it takes longer.
    void LimitSilence() {
        stream->next_layer().expires_after(longestSilence);
        silentSince = std::chrono::steady_clock::now();
    }

    void ReadRequest() {
        message = {};
        LimitSilence();
        http::async_read(*stream, inbox, message, [this, self = shared_from_this()](beast::error_code error, size_t) {
            silentSince = Moment::max();
            if (!error)
                handler.OnRequest(ToRequest(), self);
        });
    }

    void Write(std::string text, bool keepAlive) {
        outgoing = std::move(text);
        LimitSilence();
        asio::async_write(*stream, asio::buffer(outgoing),
                          [this, keepAlive, self = shared_from_this()](beast::error_code error, size_t) {
                              keepAlive && !error ? ReadRequest() : Drop();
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
        return request;
    }

    /// Gone once the connection has become a socket.
    std::optional<TlsStream> stream;
    int id;
    std::chrono::milliseconds longestSilence;
    Moment silentSince;
    PeerHandler& handler;
    ConnectionList& connections;
    beast::flat_buffer inbox;
    HttpRequest message;
    std::string outgoing;
};

} // namespace

class Listener::Loop {
public:
    Loop(int port, const Certificate& certificate, std::unique_ptr<PeerHandler> handler,
         std::chrono::milliseconds longestSilence)
        : port(port), longestSilence(longestSilence), handler(std::move(handler)) {
        tls.use_certificate_chain_file(certificate.file);
        tls.use_private_key_file(certificate.keyFile, asio::ssl::context::pem);
        SetAccepting(true);
        Tick();
        thread = std::thread([this] {
            const auto work = asio::make_work_guard(io);
            while (!RunLogged(nullptr, [this] { io.run(); })) {
            }
        });
    }

    ~Loop() {
        io.stop();
        thread.join();
    }

    int Port() const { return port; }

    void Run(const std::function<void()>& action) {
        if (io.get_executor().running_in_this_thread())
            return action();
        const auto task = std::make_shared<std::packaged_task<void()>>(action);
        std::future<void> done = task->get_future();
        asio::post(io, [task] { (*task)(); });
        done.get();
    }

    void SetAccepting(bool accepting) {
        // A port that is bound but not listened on refuses connections, yet stays ours.
        Bind();
        pause.cancel();
        if (accepting) {
            acceptor.listen();
            AcceptNext();
        } else {
            connections.DropAll();
        }
    }

private:
    void Tick() {
        ticker.expires_after(tick);
        ticker.async_wait([this](beast::error_code) {
            Tick();
            handler->OnTick();
        });
    }

    void Bind() {
        acceptor = Tcp::acceptor(io, Tcp::v4());
        acceptor.set_option(Tcp::acceptor::reuse_address(true));
        beast::error_code error;
        acceptor.bind({asio::ip::address_v4::loopback(), static_cast<uint16_t>(port)}, error);
        if (error)
            throw IoError(Format("Cannot listen on port {0}: {1}", Port(), error.message()));
        port = acceptor.local_endpoint().port();
    }

    void AcceptNext() {
        acceptor.async_accept([this](beast::error_code error, Tcp::socket socket) {
            if (error == asio::error::operation_aborted || error == asio::error::invalid_argument)
                return;
            if (error)
                return AcceptLater();
            Welcome(std::move(socket));
            AcceptNext();
        });
    }

    void Welcome(Tcp::socket socket) {
        beast::error_code ignored;
        socket.set_option(Tcp::no_delay(true), ignored);
        const auto connection = std::make_shared<HttpConnection>(TlsStream(std::move(socket), tls), ++lastConnectionId,
                                                                 longestSilence, *handler, connections);
        connections.Add(connection);
        connection->Start();
        MakeRoomFor(connection);
    }

    /// Those who say nothing must not use up the files that the process may open.
    void MakeRoomFor(const std::shared_ptr<HttpConnection>& newcomer) {
        std::erase_if(callers, [](const auto& caller) { return caller.expired(); });
        if (callers.size() >= mostConnections) {
            const auto silentSince = [](const auto& caller) { return caller.lock()->SilentSince(); };
            std::ranges::min_element(callers, {}, silentSince)->lock()->Drop();
        }
        callers.push_back(newcomer);
    }

    /// So that a want of file descriptors does not keep the thread busy.
    void AcceptLater() {
        pause.expires_after(pauseBeforeAccepting);
        pause.async_wait([this](beast::error_code error) {
            if (!error)
                AcceptNext();
        });
    }

    std::atomic<int> port;
    std::chrono::milliseconds longestSilence;
    asio::ssl::context tls{asio::ssl::context::tls_server};
    asio::io_context io;
    Tcp::acceptor acceptor{io};
    asio::steady_timer pause{io};
    asio::steady_timer ticker{io};
    ConnectionList connections;
    std::vector<std::weak_ptr<HttpConnection>> callers;
    int lastConnectionId = 0;
    /// After `io`, because it holds connections, which must go first.
    std::unique_ptr<PeerHandler> handler;
    std::thread thread;
};

Listener::Listener(int port, const Certificate& certificate, std::unique_ptr<PeerHandler> handler,
                   std::chrono::milliseconds longestSilence)
    : loop(std::make_unique<Loop>(port, certificate, std::move(handler), longestSilence)) {}

Listener::~Listener() = default;

int Listener::Port() const {
    return loop->Port();
}

void Listener::Run(const std::function<void()>& action) {
    loop->Run(action);
}

void Listener::SetAccepting(bool accepting) {
    loop->SetAccepting(accepting);
}

} // namespace LocalServer
