/*
 * Moves a player's home within a city and between worlds on a local test server, and checks who
 * may go, what it costs and what becomes of marches, crew and neighbours. Teleport and Transfer
 * return the whole answer as text, so a test can look for the refusal in it. Home and ItemCount
 * then show whether anything has changed. Refusals come first in the tests, and the item count
 * after them proves that they were free.
 */
#include "localserver/realm/city.h"
#include "tests/localserver/realm_fixture.h"

#include <gmock/gmock.h>

namespace LocalServer {
namespace {

using testing::HasSubstr;

constexpr int van = 502, ticket = 504;

class LocalServerMoving : public LocalServerRealm {
protected:
    void GiveItems(int item, int count = 1) {
        server.ChangePlayer(
            Format(R"({{"user_items": {{"{0}": {{"counter_unit_id": {0}, "count": {1}}}}}}})", item, count));
    }
    Value ItemCount(int item) { return server.Saved(Format("user_items.{0}.count", item)); }
    Value Home() {
        const Value state = Post("world/get_user_city", {}).Get("world_state");
        // Sites are keyed by type and id, and 100 is the type of a home. For user 1 the key is
        // "(100, 1)".
        return state.Get("sites").Get(Format("(100, {0})", player.userId));
    }

    std::string Teleport(int x, int y, int item = van) {
        return Post("world/apply_instant_spell", {{"spell_id", item}, {"target_x", x}, {"target_y", y}}).ToString();
    }
    std::string Transfer(int world) {
        return Post("shard/transfer_user/", {{"target_shard_id", world}, {"counter_unit_id", ticket}}).ToString();
    }
};

TEST_F(LocalServerMoving, AVanMovesTheHomeToAFreePlotOnly) {
    server.SetLivingRoom(2);
    GiveItems(van, 2);
    GiveItems(503);
    const Value rival = Site(101), building = Site(104);
    for (const Value& taken : {rival, building})
        EXPECT_THAT(Teleport(taken.Get("x").As<int>(), taken.Get("y").As<int>()), HasSubstr("can't move here"));
    EXPECT_THAT(Teleport(1, 1), HasSubstr("can't move here"));
    // The same plot is accepted below, so it is the item that is refused here and not the place.
    EXPECT_THAT(Teleport(23, 23, 503), HasSubstr("can't use this item"));
    EXPECT_EQ(ItemCount(van), 2);

    // Puts a hero on the road before the home moves, so that the march has to be led to the new
    // place.
    Send(rival, 1);
    Follow();
    server.AdvanceClock(TimeSpan::FromSeconds(6));
    Teleport(23, 23);
    EXPECT_EQ(ItemCount(van), 1);
    EXPECT_EQ(Home().Get("x"), 23);
    EXPECT_EQ(March().Get("destination_x"), 23) << "who is on the way home finds it";
    Follow();
    EXPECT_TRUE(March().IsNull());
}

TEST_F(LocalServerMoving, WhoeverComesToAFullCityLivesInTheNext) {
    int newcomer = player.userId;
    const auto worldOf = [&](int userId) {
        int world = 0;
        server.WithState([&](State& state) { world = WorldIdOf({state, userId}); });
        return world;
    };
    // The step creates a player after each check, even after the one that finds the city full.
    // With one plot left, the next player gets it and the one after that ends the loop. So
    // `newcomer` is the first without a plot, and the id before it belongs to the last who fitted
    // in.
    for (bool hasRoom = true; hasRoom; newcomer = server.CreatePlayer().userId)
        server.WithState([&](State& state) { hasRoom = !FreePlots(state, 1).empty(); });
    EXPECT_EQ(worldOf(newcomer), 2);
    EXPECT_EQ(worldOf(newcomer - 1), 1);
}

TEST_F(LocalServerMoving, WhoeverIsFreeToGoMovesToAnotherWorldOnce) {
    server.SetLivingRoom(2);
    GiveItems(ticket, 2);
    EXPECT_THAT(Transfer(2), HasSubstr("unlocked"));
    server.SetLivingRoom(3);
    EXPECT_THAT(Transfer(1), HasSubstr("already live"));
    EXPECT_THAT(Transfer(99), HasSubstr("doesn't exist"));
    EXPECT_THAT(Transfer(3), HasSubstr("too high"));
    Send(Site(104), 5);
    EXPECT_THAT(Transfer(2), HasSubstr("Call all your Razezes home"));
    Follow();
    Command("world/recall_user_march");
    Follow();
    server.JoinCrew(1);
    EXPECT_EQ(ItemCount(ticket), 2);

    // Remembered from the first world, to show below that a site left behind can't be reached any
    // more.
    const Value old = Site(101);
    EXPECT_THAT(Transfer(2), testing::Not(HasSubstr("exception")));
    Transfer(2);
    EXPECT_EQ(ItemCount(ticket), 1) << "a repeated call is charged once";
    EXPECT_EQ(Home().Get("world_id"), 2);
    EXPECT_TRUE(server.Saved("group_info.group_id").IsNull());
    EXPECT_THAT(Transfer(1), HasSubstr("a short while ago"));
    EXPECT_THAT(Post("group/request_join/", {{"group_id", 1}}).ToString(), HasSubstr("the same city"));

    EXPECT_THAT(Send(old, 1).ToString(), HasSubstr("no longer here"));
    int homes = 0;
    // Goes through all 16 segments of the new city. Only the player's own home may turn up.
    for (int segment = 0; segment < 16; ++segment) {
        for (const auto& [key, site] : Poll(segment).Get("sites").AsDictionary())
            homes += site.Get("object_type") == Value(100);
    }
    EXPECT_EQ(homes, 1) << "there are no neighbours";
    // The march to the building was number 1. This one is number 2, so the refused one has not
    // used up a number.
    EXPECT_EQ(Send(Site(101), 1).Get("request_march_id"), 2) << "but there are rivals";

    // Enough time for the pause between two moves to pass. The second ticket pays for the way
    // back.
    server.AdvanceClock(TimeSpan::FromSeconds(200));
    EXPECT_THAT(Transfer(1), testing::Not(HasSubstr("exception")));
    EXPECT_EQ(Home().Get("world_id"), 1);
}

} // namespace
} // namespace LocalServer
