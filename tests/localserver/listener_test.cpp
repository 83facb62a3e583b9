/*
 * Connects clients to a Listener on this machine and checks whom it disconnects, and when.
 * SilentClient stays below TLS with a bare connection, while SocketClient opens a whole WebSocket
 * with the certificate of the fixture. The handlers stand in for the game: IdleHandler accepts
 * sockets without talking, and TalkativeHandler floods one with data. Tests about crowding allow
 * an hour of silence, so that a disconnection there can't come from the time limit.
 */
#include "localserver/wire/listener.h"
#include "platform/network/network.h"
#include "runtime/files.h"
#include "tests/support/temp_folder.h"

#include <gtest/gtest.h>
#include <netinet/in.h>
#include <sys/socket.h>
#include <unistd.h>

#include <future>
#include <list>

namespace LocalServer {
namespace {

/// Lets every client open a WebSocket, and ignores everything else.
struct IdleHandler : PeerHandler {
    void OnRequest(Request, std::shared_ptr<Responder> responder) override {
        responder->Respond({.status = switchingProtocols});
    }
    void OnSocketOpened(const Request&, std::shared_ptr<Socket>) override {}
    void OnFrame(int, std::string) override {}
    void OnSocketClosed(int) override {}
    void OnTick() override {}
};

/// Sends more and more data to the client that has opened a WebSocket.
struct TalkativeHandler final : IdleHandler {
    explicit TalkativeHandler(std::promise<void>& closed) : closed(closed) {}

    void OnSocketOpened(const Request&, std::shared_ptr<Socket> opened) override { socket = std::move(opened); }
    // Letting go of the socket stops the sending in OnTick. The promise can be fulfilled only
    // once, so this handler is meant for a single client.
    void OnSocketClosed(int) override {
        socket = nullptr;
        closed.set_value();
    }
    void OnTick() override {
        for (int i = 0; socket && i < 10; ++i)
            socket->Send(std::string(1'000'000, 'x'));
    }

    // Belongs to the test, which has to declare it before the listener so that it outlives this
    // handler.
    std::promise<void>& closed;
    std::shared_ptr<Socket> socket;
};

/// A client that connects but sends nothing.
class SilentClient {
public:
    explicit SilentClient(const Listener& listener) {
        const sockaddr_in address{.sin_family = AF_INET,
                                  .sin_port = htons(static_cast<uint16_t>(listener.Port())),
                                  .sin_addr = {htonl(INADDR_LOOPBACK)},
                                  .sin_zero = {}};
        EXPECT_EQ(connect(connection, reinterpret_cast<const sockaddr*>(&address), sizeof address), 0);
    }
    // A copy would close the same connection a second time. The tests therefore keep these clients
    // in a std::list, which builds them in place and doesn't move them.
    SilentClient(const SilentClient&) = delete;
    SilentClient& operator=(const SilentClient&) = delete;
    ~SilentClient() { close(connection); }

    /// Waits until the listener closes the connection or sends something. Returns true if it has closed the connection.
    bool IsDisconnected() const {
        char byte;
        // Reading gives 0 at the end of the stream, 1 if a byte has arrived and -1 on an error.
        // Only the first counts as disconnected.
        return read(connection, &byte, 1) == 0;
    }

private:
    int connection = socket(AF_INET, SOCK_STREAM, 0);
};

/// A client with an open WebSocket. If `sendsMessage` is true, it sends a message there.
class SocketClient {
public:
    SocketClient(const Listener& listener, const Certificate& certificate, bool sendsMessage = false,
                 std::function<void(std::string)> onMessage = {}) {
        Engine::WebSocketRequest request{
            .url = {.scheme = "wss", .host = "127.0.0.1", .port = listener.Port(), .path = {}}};
        request.tls.certificate = ReadFile(certificate.file);
        request.pingInterval = Engine::TimeSpan::FromSeconds(60);
        // Shared with the callback, which may still run after this constructor has returned.
        const auto opened = std::make_shared<std::promise<void>>();
        socket = Engine::Network::Current().OpenWebSocket(
            request, {.onOpen = [opened] { opened->set_value(); },
                      .onMessage = std::move(onMessage),
                      .onClosed = [closing = closing](int, const std::string&) { closing->set_value(); }});
        // The listener may close the connection before the WebSocket is open, so this waits for either.
        const std::future<void> opening = opened->get_future();
        // Looks at both futures in turn, a millisecond at a time, because one wait can't cover two
        // of them. A client that was turned away thus doesn't hang here.
        while (IsOpen() && opening.wait_for(std::chrono::milliseconds(1)) == std::future_status::timeout) {
        }
        if (sendsMessage)
            socket->Send("Hello!");
    }

    // Gives the listener up to 20 seconds, while IsOpen only looks at the present state without
    // waiting.
    bool IsDisconnected() const { return closed.wait_for(std::chrono::seconds(20)) == std::future_status::ready; }
    bool IsOpen() const { return closed.wait_for(std::chrono::seconds(0)) == std::future_status::timeout; }

private:
    // The order of these members matters: `closed` is made from `closing`, and `socket` comes last
    // so that it is destroyed first. The callback holds its own reference to the promise.
    std::shared_ptr<std::promise<void>> closing = std::make_shared<std::promise<void>>();
    std::future<void> closed = closing->get_future();
    std::unique_ptr<Engine::WebSocket> socket;
};

class ListenerTest : public testing::Test {
protected:
    Listener MakeListener(std::chrono::milliseconds longestSilence) {
        // Port 0 lets the system choose a free port, which clients then ask the listener for.
        return {0, certificate, std::make_unique<IdleHandler>(), longestSilence};
    }

    // Declared before the certificate, which is stored in this folder.
    const TempFolder folder;
    const Certificate certificate =
        Certificate::LoadOrCreate(folder.Path(), Certificate::KeepOrMakeKey(), {"127.0.0.1"});
};

TEST_F(ListenerTest, ClosesAConnectionThatSaysNothing) {
    const Listener listener = MakeListener(std::chrono::milliseconds(1));
    EXPECT_TRUE(SilentClient(listener).IsDisconnected());
}

TEST_F(ListenerTest, SendsWhoeverHasBeenSilentForLongestAwayWhenAnotherComes) {
    const Listener listener = MakeListener(std::chrono::hours(1));
    std::list<SilentClient> clients;
    // Runs to mostConnections inclusive, so one client more than fits connects, and the first has
    // to go.
    for (size_t i = 0; i <= Listener::mostConnections; ++i)
        clients.emplace_back(listener);
    EXPECT_TRUE(clients.front().IsDisconnected());
}

TEST_F(ListenerTest, ClosesASocketOverWhichNothingIsEverSaid) {
    // On a busy machine, the player's message may arrive too late. So the test is repeated with longer limits.
    bool isOpen = false;
    // Tries 250 milliseconds, then 500 and so on up to 8 seconds, and stops as soon as the player
    // has stayed.
    for (std::chrono::milliseconds silence(250); !isOpen && silence < std::chrono::seconds(10); silence *= 2) {
        const Listener listener = MakeListener(silence);
        // The player connects first, so without the message their time would be up before the
        // idler's. Still being open once the idler is gone shows that the message counts.
        const SocketClient player(listener, certificate, true), idler(listener, certificate);
        ASSERT_TRUE(idler.IsDisconnected());
        isOpen = player.IsOpen();
    }
    EXPECT_TRUE(isOpen);
}

TEST_F(ListenerTest, IdleSocketsMakeRoomForOthersBeforeAnybodyWhoPlays) {
    const Listener listener = MakeListener(std::chrono::hours(1));
    const SocketClient player(listener, certificate, true);
    std::list<SocketClient> idlers;
    // Together with the player this is one socket too many. The player's is the oldest, yet the
    // first idler has to go, because the player has said something.
    for (size_t i = 0; i < Listener::mostSockets; ++i)
        idlers.emplace_back(listener, certificate);
    EXPECT_TRUE(idlers.front().IsDisconnected());
    EXPECT_TRUE(idlers.back().IsOpen());
    EXPECT_TRUE(player.IsOpen());
}

TEST_F(ListenerTest, WhoeverStopsReadingIsSentAwayBeforeTheMemoryIsFull) {
    std::promise<void> closed, testHasEnded;
    const auto closing = testHasEnded.get_future().share();
    const Listener listener(0, certificate, std::make_unique<TalkativeHandler>(closed), std::chrono::hours(1));
    // The callback blocks until the test has ended, so the client stops reading and the listener's
    // data piles up.
    const SocketClient deaf(listener, certificate, true, [closing](const std::string&) { closing.wait(); });
    // Doesn't abort the test on failure, since the line below must run either way: the callback
    // waits for it, and the client could otherwise hang while it is destroyed.
    EXPECT_EQ(closed.get_future().wait_for(std::chrono::seconds(20)), std::future_status::ready);
    testHasEnded.set_value();
}

} // namespace
} // namespace LocalServer
