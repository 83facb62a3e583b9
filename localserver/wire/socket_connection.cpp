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
constexpr size_t longestFrame = 1'000'000;
/// In bytes. If a client leaves more data than this unread, the server disconnects it. When the client connects again,
/// it receives the current values, so no change is lost.
constexpr size_t mostUnread = 16'000'000;

class SocketConnection final : public Socket, public std::enable_shared_from_this<SocketConnection> {
public:
    SocketConnection(TlsStream stream, Request handshake, PeerHandler& handler, std::shared_ptr<Visitor> visitor)
        : stream(std::move(stream)), handshake(std::move(handshake)), handler(handler), visitor(std::move(visitor)) {}

    void Accept(const HttpRequest& upgrade) {
        visitor->connection = weak_from_this();
        visitor->hasSocket = true;
        visitor->silentSince = Visitor::Moment::min();
        stream.read_message_max(longestFrame);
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
        if (closing)
            return;
        unread += frame.size();
        if (unread > mostUnread)
            return Drop();
        outbox.push_back(std::move(frame));
        if (isOpen && outbox.size() == 1)
            WriteNext();
    }

    void Close(int code, std::string reason) override {
        if (closing)
            return;
        closing.emplace(static_cast<websocket::close_code>(code), reason);
        if (isOpen && outbox.empty())
            WriteNext();
    }

    void Drop() override { beast::close_socket(beast::get_lowest_layer(stream)); }

private:
    void ReadFrame() {
        stream.async_read(inbox, [this, self = shared_from_this()](beast::error_code error, size_t) {
            if (error)
                return handler.OnSocketClosed(handshake.connectionId);
            visitor->silentSince = std::chrono::steady_clock::now();
            beast::get_lowest_layer(stream).expires_never();
            // Runs the events that are due, which can cause pushes. The received frame is handled only after these
            // pushes have been sent. Otherwise, its answer would wait behind them, and the client could receive a later
            // answer over HTTP first.
            handler.OnTick();
            isFrameWaiting = true;
            if (outbox.empty())
                TakeFrame();
        });
    }

    void TakeFrame() {
        isFrameWaiting = false;
        handler.OnFrame(handshake.connectionId, beast::buffers_to_string(inbox.data()));
        inbox.clear();
        ReadFrame();
    }

    void WriteNext() {
        const auto self = shared_from_this();
        if (!outbox.empty()) {
            stream.async_write(boost::asio::buffer(outbox.front()), [this, self](beast::error_code, size_t) {
                unread -= outbox.front().size();
                outbox.pop_front();
                WriteNext();
            });
        } else if (closing) {
            stream.async_close(*closing, [this, self](beast::error_code) {
                // The handler must be notified only once. If no frame is waiting to be handled, a read is in progress.
                // This read fails now and notifies the handler.
                if (isFrameWaiting)
                    handler.OnSocketClosed(handshake.connectionId);
            });
        } else if (isFrameWaiting) {
            TakeFrame();
        }
    }

    websocket::stream<TlsStream, false> stream;
    Request handshake;
    PeerHandler& handler;
    std::shared_ptr<Visitor> visitor;
    bool isOpen = false;
    beast::flat_buffer inbox;
    /// Whether `inbox` contains a frame that is not served yet. It is served when `outbox` is empty.
    bool isFrameWaiting = false;
    /// The frames that are not completely sent. While the socket is open, the first one is being written.
    std::deque<std::string> outbox;
    /// The size of all frames in `outbox`, in bytes.
    size_t unread = 0;
    std::optional<websocket::close_reason> closing;
};

} // namespace

void OpenSocket(TlsStream stream, const HttpRequest& upgrade, Request handshake, PeerHandler& handler,
                std::shared_ptr<Visitor> visitor) {
    std::make_shared<SocketConnection>(std::move(stream), std::move(handshake), handler, std::move(visitor))
        ->Accept(upgrade);
}

} // namespace LocalServer
