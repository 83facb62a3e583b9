#include "localserver/wire/listener.h"
#include "tests/support/temp_folder.h"

#include <gtest/gtest.h>
#include <netinet/in.h>
#include <sys/socket.h>
#include <unistd.h>

#include <list>

namespace LocalServer {
namespace {

struct IdleHandler final : PeerHandler {
    void OnRequest(Request, std::shared_ptr<Responder>) override {}
    void OnSocketOpened(const Request&, std::shared_ptr<Socket>) override {}
    void OnFrame(int, std::string) override {}
    void OnSocketClosed(int) override {}
    void OnTick() override {}
};

/// A client that connects and says nothing.
class SilentClient {
public:
    explicit SilentClient(const Listener& listener) {
        const sockaddr_in address{.sin_family = AF_INET,
                                  .sin_port = htons(static_cast<uint16_t>(listener.Port())),
                                  .sin_addr = {htonl(INADDR_LOOPBACK)},
                                  .sin_zero = {}};
        EXPECT_EQ(connect(connection, reinterpret_cast<const sockaddr*>(&address), sizeof address), 0);
    }
    SilentClient(const SilentClient&) = delete;
    SilentClient& operator=(const SilentClient&) = delete;
    ~SilentClient() { close(connection); }

    /// Waits until the other end closes.
    bool IsSentAway() const {
        char byte;
        return read(connection, &byte, 1) == 0;
    }

private:
    int connection = socket(AF_INET, SOCK_STREAM, 0);
};

class ListenerTest : public testing::Test {
protected:
    Listener Listen(std::chrono::milliseconds longestSilence) {
        return {0, Certificate::LoadOrCreate(folder.Path(), {"localhost"}), std::make_unique<IdleHandler>(),
                longestSilence};
    }

    const TempFolder folder;
};

TEST_F(ListenerTest, ClosesAConnectionThatSaysNothing) {
    const Listener listener = Listen(std::chrono::milliseconds(1));
    EXPECT_TRUE(SilentClient(listener).IsSentAway());
}

TEST_F(ListenerTest, SendsWhoeverHasBeenSilentForLongestAwayWhenAnotherComes) {
    const Listener listener = Listen(std::chrono::hours(1));
    std::list<SilentClient> clients;
    for (size_t i = 0; i <= Listener::mostConnections; ++i)
        clients.emplace_back(listener);
    EXPECT_TRUE(clients.front().IsSentAway());
}

} // namespace
} // namespace LocalServer
