/*
 * Runs a client against the local server and checks what arrives by push: who gets it, when it is
 * sent, and how it mixes with the answers to calls. The newspaper feature supplies two events that
 * tests schedule, and the fixture's hook gathers each number sent under "news" in order of
 * arrival. Tests log in before they subscribe, and those that let an event fall due first wait for
 * the open socket.
 */
#include "app/stores/base_auth_store.h"
#include "localserver/core/feature.h"
#include "net/remote_client.h"
#include "tests/app/application_fixture.h"

namespace Nuvo {
namespace {

using LocalServer::Call;
using LocalServer::Fault;
using LocalServer::Player;
using LocalServer::State;

void Earn(const Player& player) {
    // Has to be a reference: the assignment below then changes the player's own row, where a copy
    // would leave it as it was.
    Value& coins = player.RequireRow("resources", 1)["amount"];
    coins = coins.As<int64_t>() + 1;
}

const LocalServer::Feature newspaper([](LocalServer::Game& game) {
    game.AddEvent("evening_news", [](State& state, const DictionaryRef& arguments) {
        state.Push({}, {{"news", arguments.At("number")}});
    });
    game.AddEvent("payday", [](const Player& player, const DictionaryRef&) {
        Earn(player);
        player.state.Push({.userId = player.Id()}, {{"news", 1}});
    });
});

class ServerPush : public ApplicationTest {
protected:
    ServerPush() {
        client.AddResponseHook("news", {app, [this](int number) { news.push_back(number); }});
    }

    // Members are initialized in the order of their declaration, so app has to stand before
    // client, which is taken from it. The constructor's body then finds both ready.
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
    // Only the third call may be heard. The first goes to group 2 while the client follows group
    // 1, and the second pushes -2 before it throws, so its push must be dropped with the refused
    // call.
    client.PostWebSocket("announce", {{"group_id", 2}, {"number", 1}});
    client.PostWebSocket("announce", {{"group_id", 1}, {"number", -2}});
    client.PostWebSocket("announce", {{"group_id", 1}, {"number", 3}});
    ASSERT_TRUE(RunUntil([&] { return !news.empty(); }));

    server.Push({{"news", 4}}, {.userId = userId + 1});
    server.Push({{"news", 5}}, {.userId = userId});
    // Waiting for 5 gives a wrongly delivered 4 the time to turn up before it.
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

TEST_F(ServerPush, OlderAmountsNeverArriveLastWhicheverWayTheyTake) {
    Value coins;
    int amountsHeard = 0;
    client.AddResponseHook("resources", {app, [&](const Value& resources) {
                                             coins = resources.Get("1").Get("amount");
                                             ++amountsHeard;
                                         }});
    const int userId = LogIn().userId;
    server.Serve("earn", [](Call& call) { Earn(call.Caller()); });
    server.Serve("look", [](Call& call) { call.answer["weather"] = "fine"; });
    app->StartSubscription();
    ASSERT_TRUE(RunUntil([&] { return server.CountSockets() == 1; }));
    const auto letPaydayCome = [&] {
        // The event is due one second ahead, and the clock then moves by just that second.
        server.WithState([&](State& state) { Player(state, userId).Schedule(state.Now() + 1, "payday"); });
        clock.AdvanceSeconds(1);
    };
    letPaydayCome();
    client.PerformRemoteCall("earn", DictionaryRef{{"call", 0}});
    EXPECT_TRUE(RunUntil([&] { return amountsHeard == 3; })) << "what the answer brought follows the push, too";

    int answers = 0;
    const auto count = [&](const Value&) { ++answers; };
    for (int day = 1; day <= 10; ++day) {
        letPaydayCome();
        client.PostWebSocket("earn", {{"call", 1}}, count);
        client.PerformRemoteCall("earn", DictionaryRef{{"call", 2}}, count);
        // Two counted calls a day, so day 3 ends at 6 answers. The coins rise by three a day, one
        // for payday and one for each call, so an older amount that arrived last would differ from
        // the saved one.
        ASSERT_TRUE(RunUntil([&] { return answers == 2 * day; }));
        // Waits for one more push. Pushes arrive in the order in which they were sent, so all earlier ones have
        // arrived, too.
        server.Push({{"news", -day}}, {.userId = userId});
        ASSERT_TRUE(RunUntil([&] { return news.back() == -day; }));
        EXPECT_EQ(coins, server.Saved("resources.1.amount", userId)) << "on day " << day;
    }

    for (const bool isRepeated : {true, false}) {
        const auto before = coins.As<int64_t>();
        // "look" earns nothing, so the one coin expected below is payday's. It has to arrive
        // although the answer breaks off, whether or not the call is repeated.
        server.Inject("look", Fault::DropInBody());
        letPaydayCome();
        client.PerformRemoteCall("look", {}, {}, {}, {.retry = isRepeated});
        EXPECT_TRUE(RunUntil([&] {
            clock.AdvanceSeconds(0.01);
            return coins == Value(before + 1);
        })) << "once the answer was lost";
    }
}

TEST_F(ServerPush, NeedsAValidAccessToken) {
    BaseAuthStore::Instance().accessToken = "forged";
    // Empty until there is a verdict, so the wait ends on admission and on refusal alike.
    std::optional<bool> isAdmitted;
    client.Connect([&] { isAdmitted = true; }, [&] { isAdmitted = false; });
    ASSERT_TRUE(RunUntil([&] { return isAdmitted.has_value(); }));
    EXPECT_EQ(isAdmitted, false);
    EXPECT_EQ(server.Requests(LocalServer::Request::handshake).size(), 1u);
}

} // namespace
} // namespace Nuvo
