#include "localserver/core/world.h"
#include "localserver/groups/crews.h"
#include "runtime/clock.h"
#include "tests/localserver/test_server.h"

#include <gmock/gmock.h>

namespace LocalServer {
namespace {

constexpr int hazel = 900'001;

TEST(LocalServerCast, TwelveNeighboursAndThreeCrewsExistFromTheFirstStart) {
    TestServer server;
    server.WithState([](State& state) {
        EXPECT_EQ(Player::All(state).size(), 12);
        int housed = 0;
        for (const int crewId : {1, 2, 3}) {
            const Value& card = state.Document("crews", crewId)["group"];
            const int memberCount = static_cast<int>(MembersOf(state, crewId).size());
            EXPECT_EQ(card.Get("member_count"), memberCount);
            EXPECT_EQ(memberCount == card.Get("member_limit").As<int>(), crewId == 3) << "only the third is full";
            housed += memberCount;
        }
        EXPECT_EQ(housed, 10);
        for (const Player& neighbour : Player::All(state)) {
            EXPECT_NO_THROW(World::Row("items", neighbour["user"].Get("avatar_id").As<int>()));
            for (const auto& [type, hero] : neighbour.Rows("user_heroes")) {
                if (hero.Get("active") == Value(true))
                    EXPECT_FALSE(neighbour.Row("user_lands", hero.Get("post_id").As<int>()).IsNull()) << neighbour.Id();
            }
        }
    });
}

TEST(LocalServerCast, ACrewmateAnswersARequestForHelpUnlessTheWorldIsQuiet) {
    for (const bool isQuiet : {false, true}) {
        const ManualClock clock;
        TestServer server({.isQuiet = isQuiet});
        const TestPlayer player = server.CreatePlayer();
        server.WithState([&](State& state) { EnterCrew(Player(state, player.userId), 1); });
        server.Perform(player.userId, "game/city/start_building_construction/",
                       {{"land_id", 1}, {"building_id", 1}, {"building_level", 2}});
        server.Post("game/timer/request_timer_helps/", {{"timer_type", 1}, {"scope_id", 1}}, player.accessToken);
        const auto helpers = [&] { return server.Saved("timer_help_requests.1_1_1.helper_user_ids"); };
        EXPECT_EQ(helpers(), ValueList());
        server.AdvanceClock(TimeSpan::FromSeconds(5));
        EXPECT_EQ(helpers(), isQuiet ? ValueList() : ValueList{hazel});
    }
}

} // namespace
} // namespace LocalServer
