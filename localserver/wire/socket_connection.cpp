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

/// As for a call.
constexpr size_t longestFrame = 1'000'000;
/// Whoever has so much before them has stopped reading. The next connection brings everything.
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
        // Announced first, because the client may learn that it is open before the handler below runs.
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
            // What is due leaves first, or else the answer would wait behind it and be overtaken by a newer one over
            // HTTP.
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
                // Otherwise the next read says so.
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
    /// The one that was read last, until all earlier ones have been written.
    bool isFrameWaiting = false;
    /// The first is being written.
    std::deque<std::string> outbox;
    /// The bytes in there.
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
