#include "localserver/wire/socket_connection.h"

#include <boost/beast/core/buffers_to_string.hpp>
#include <boost/beast/core/flat_buffer.hpp>
#include <boost/beast/websocket/ssl.hpp>
#include <boost/beast/websocket/stream.hpp>

#include <deque>

namespace LocalServer {
namespace {

namespace beast = boost::beast;
namespace websocket = beast::websocket;

/// In bytes. The body of an HTTP call has about the same limit.
constexpr size_t maxFrameSize = 1'000'000;
/// In bytes. If `unreadSize` exceeds this, the server disconnects the client.
constexpr size_t maxUnreadSize = 16'000'000;

class SocketConnection final : public Socket, public std::enable_shared_from_this<SocketConnection> {
public:
    SocketConnection(TlsStream stream, Request handshake, PeerHandler& handler, std::shared_ptr<Peer> peer)
        : stream(std::move(stream)), handshake(std::move(handshake)), handler(handler), peer(std::move(peer)) {}

    void Accept(const HttpRequest& upgrade) {
        peer->connection = weak_from_this();
        peer->hasSocket = true;
        peer->silentSince = Peer::Moment::min();
        stream.read_message_max(maxFrameSize);
        // The handler is notified first, because the client may use the socket before the callback below runs.
        handler.OnSocketOpened(handshake, shared_from_this());
        stream.async_accept(upgrade, [this, self = shared_from_this()](beast::error_code error) {
            if (error)
                return handler.OnSocketClosed(handshake.connectionId);
            isOpen = true;
            WriteNext();
            ReadFrame();
        });
    }

    void Send(std::string frame) override {
        if (closeReason)
            return;
        unreadSize += frame.size();
        if (unreadSize > maxUnreadSize)
            return Drop();
        outbox.push_back(std::move(frame));
        // While the socket is open, the first of several frames is being written, and the others follow by themselves.
        if (isOpen && outbox.size() == 1)
            WriteNext();
    }

    void Close(int code, std::string reason) override {
        if (closeReason)
            return;
        closeReason.emplace(static_cast<websocket::close_code>(code), reason);
        if (isOpen && outbox.empty())
            WriteNext();
    }

    void Drop() override { beast::close_socket(beast::get_lowest_layer(stream)); }

private:
    void ReadFrame() {
        stream.async_read(inbox, [this, self = shared_from_this()](beast::error_code error, size_t) {
            if (error)
                return handler.OnSocketClosed(handshake.connectionId);
            peer->silentSince = std::chrono::steady_clock::now();
            beast::get_lowest_layer(stream).expires_never();
            // Runs the events that are due, which can cause pushes. The received frame is handled only after these
            // pushes have been sent. Otherwise, its answer would wait behind them, and the client could receive a later
            // answer over HTTP first.
            handler.OnTick();
            isFrameWaiting = true;
            if (outbox.empty())
                HandleFrame();
        });
    }

    void HandleFrame() {
        isFrameWaiting = false;
        handler.OnFrame(handshake.connectionId, beast::buffers_to_string(inbox.data()));
        inbox.clear();
        ReadFrame();
    }

    void WriteNext() {
        const auto self = shared_from_this();
        if (!outbox.empty()) {
            stream.async_write(boost::asio::buffer(outbox.front()), [this, self](beast::error_code, size_t) {
                unreadSize -= outbox.front().size();
                outbox.pop_front();
                WriteNext();
            });
        } else if (closeReason) {
            stream.async_close(*closeReason, [this, self](beast::error_code) {
                // The handler must be notified only once. If no frame is waiting to be handled, a read is in progress.
                // This read fails now and notifies the handler.
                if (isFrameWaiting)
                    handler.OnSocketClosed(handshake.connectionId);
            });
        } else if (isFrameWaiting) {
            HandleFrame();
        }
    }

    websocket::stream<TlsStream, false> stream;
    Request handshake;
    PeerHandler& handler;
    std::shared_ptr<Peer> peer;
    bool isOpen = false;
    beast::flat_buffer inbox;
    /// Whether `inbox` contains a frame that is not served yet. It is served when `outbox` is empty.
    bool isFrameWaiting = false;
    /// The frames that are not completely sent. While the socket is open, the first one is being written.
    std::deque<std::string> outbox;
    /// The size of all frames in `outbox`, in bytes.
    size_t unreadSize = 0;
    std::optional<websocket::close_reason> closeReason;
};

} // namespace

void OpenSocket(TlsStream stream, const HttpRequest& upgrade, Request handshake, PeerHandler& handler,
                std::shared_ptr<Peer> peer) {
    std::make_shared<SocketConnection>(std::move(stream), std::move(handshake), handler, std::move(peer))
        ->Accept(upgrade);
}

} // namespace LocalServer
