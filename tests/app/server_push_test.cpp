#include "app/stores/base_auth_store.h"
#include "localserver/core/feature.h"
#include "net/remote_client.h"
#include "tests/app/application_fixture.h"

namespace Nuvo {
namespace {

using LocalServer::Call;
using LocalServer::State;

const LocalServer::Feature newspaper([](LocalServer::Game& game) {
    game.AddEvent("evening_news", [](State& state, const ValueDictionary& arguments) {
        state.Push({}, {{"news", arguments.At("number")}});
    });
});

class ServerPush : public ApplicationTest {
protected:
    ServerPush() {
        client.AddResponseHook("news", {app, [this](int number) { news.push_back(number); }});
    }

    Handle<TestApplication> app = StartApplication();
    RemoteClient& client = app->GetRemoteClient();
    std::vector<int> news;
};

TEST_F(ServerPush, ReachesOnlyItsAudienceAndOnlyWhenTheCallSucceeds) {
    const int userId = LogIn().userId;
    const std::string chat = "/game/subscribe/group_chat/";
    server.Serve("announce", [=](Call& call) {
        const int number = call.Int("number");
        call.state.Push({.channel = chat, .where = {{"group_id", call.Int("group_id")}}}, {{"news", number}});
        if (number < 0)
            throw LocalServer::Refusal("Too gloomy");
    });
    app->StartSubscription();
    client.Subscribe(chat, {{"group_id", 1}});
    client.PostWebSocket("announce", {{"group_id", 2}, {"number", 1}});
    client.PostWebSocket("announce", {{"group_id", 1}, {"number", -2}});
    client.PostWebSocket("announce", {{"group_id", 1}, {"number", 3}});
    ASSERT_TRUE(RunUntil([&] { return !news.empty(); }));

    server.Push({{"news", 4}}, {.userId = userId + 1});
    server.Push({{"news", 5}}, {.userId = userId});
    ASSERT_TRUE(RunUntil([&] { return news.back() == 5; }));
    EXPECT_THAT(news, testing::ElementsAre(3, 5));
}

TEST_F(ServerPush, AnEventThatFallsDuePushesWithoutAnyCall) {
    LogIn();
    app->StartSubscription();
    ASSERT_TRUE(RunUntil([&] { return server.CountSockets() == 1; }));
    server.WithState([](State& state) { state.Schedule(state.Now() + 5, "evening_news", {{"number", 6}}); });
    clock.AdvanceSeconds(5);
    ASSERT_TRUE(RunUntil([&] { return !news.empty(); }));
    EXPECT_THAT(news, testing::ElementsAre(6));
}

TEST_F(ServerPush, NeedsAValidAccessToken) {
    BaseAuthStore::Instance().accessToken = "forged";
    std::optional<bool> isAdmitted;
    client.Connect([&] { isAdmitted = true; }, [&] { isAdmitted = false; });
    ASSERT_TRUE(RunUntil([&] { return isAdmitted.has_value(); }));
    EXPECT_EQ(isAdmitted, false);
    EXPECT_EQ(server.Requests(LocalServer::Request::handshake).size(), 1u);
}

} // namespace
} // namespace Nuvo
