#include "localserver/wire/listener.h"
#include "tests/support/temp_folder.h"

#include <gtest/gtest.h>
#include <netinet/in.h>
#include <sys/socket.h>
#include <unistd.h>

namespace LocalServer {
namespace {

struct IdleHandler final : PeerHandler {
    void OnRequest(Request, std::shared_ptr<Responder>) override {}
    void OnSocketOpened(const Request&, std::shared_ptr<Socket>) override {}
    void OnFrame(int, std::string) override {}
    void OnSocketClosed(int) override {}
    void OnTick() override {}
};

TEST(Listener, ClosesAConnectionThatSaysNothing) {
    const TempFolder folder;
    const Listener listener(0, Certificate::LoadOrCreate(folder.Path(), {"localhost"}), std::make_unique<IdleHandler>(),
                            std::chrono::milliseconds(1));
    const sockaddr_in address{.sin_family = AF_INET,
                              .sin_port = htons(static_cast<uint16_t>(listener.Port())),
                              .sin_addr = {htonl(INADDR_LOOPBACK)},
                              .sin_zero = {}};
    const int silent = socket(AF_INET, SOCK_STREAM, 0);
    ASSERT_EQ(connect(silent, reinterpret_cast<const sockaddr*>(&address), sizeof address), 0);
    char byte;
    EXPECT_EQ(read(silent, &byte, 1), 0) << "waits until the other end closes";
    close(silent);
}

} // namespace
} // namespace LocalServer
