/*
 * Compares the player and their crew with the neighbours, and moves back and forth between the
 * leaderboard and the crew's page. The expected status is taken from the server's own calculation,
 * so the test doesn't depend on fixed scores. An injected refusal checks that a list that failed
 * to load is asked for again when the player returns to its tab.
 */
#include "localserver/players/profiles.h"
#include "runtime/format.h"
#include "tests/launch/launch_fixture.h"

namespace Pellory {
namespace {

using LocalServer::Fault;
using LeaderboardLaunch = LaunchTest;

constexpr const char* itemPath = "game/leaderboard/get_user_counter_unit_leaderboard/";

TEST_F(LeaderboardLaunch, PlayersAndCrewsAreComparedWithTheNeighbours) {
    StartNewGame({.livingRoom = 2});
    // These 7 are the status from other sources. The rest of the score, `score - 7`, must come
    // from the home.
    server.ChangePlayer(R"({"resources": {"4": {"amount": 7}}})");
    player.Tap("Rank");
    player.WaitFor("Aspen");
    player.Settle();
    player.SaveScreenshot("leaderboard_houses");
    int64_t score = 0;
    server.WithState([&](LocalServer::State& state) { score = LocalServer::StatusOf({state, 1}); });
    player.Tap("About Status");
    AwaitText(Format("Your Status is {0}", score));
    AwaitText(Format("Status from your home: {0}. Status from other sources: 7.", score - 7));
    player.Settle();
    player.SaveScreenshot("leaderboard_info");
    player.PressBack();
    player.Tap("Aspen");
    player.WaitForView("Hud/ProfileMiniPopup");
    player.PressBack();

    // Spoils just the first request for the streams. The wait below makes sure that this request
    // has been made before the player moves on to another tab.
    server.Inject(itemPath, Fault::Refuse("Not now"));
    player.Tap("Streams");
    Await([&] { return CountRequests(itemPath) == 1; });
    EXPECT_FALSE(player.Sees("About Status"));
    player.Tap("Crews");
    player.WaitFor("Night Owls");
    player.Settle();
    player.SaveScreenshot("leaderboard_crews");
    player.Tap("Streams");
    player.WaitFor("Aspen");
    player.Settle();
    player.SaveScreenshot("leaderboard_streams");
    EXPECT_TRUE(player.Sees("—")) << "since the player has never been live";
    player.Tap("Houses");
    EXPECT_TRUE(player.Sees("About Status"));
    // One request was refused, and the second was made on the return to "Streams".
    EXPECT_EQ(CountRequests(itemPath), 2);
    player.PressBack();

    server.JoinCrew(1);
    player.Tap("Menu");
    player.Tap("Crew");
    player.WaitFor("Leaderboard");
    player.Settle();
    player.SaveScreenshot("leaderboard_way_from_crew");
    player.Tap("Leaderboard");
    player.WaitFor("Top Floor");
    player.Settle();
    player.SaveScreenshot("leaderboard_own_crew");
    // The leaderboard and the crew's page each have a button that opens the other view. The buttons must work even if
    // the other view is already open behind the current one.
    for (int round = 0; round < 2; ++round) {
        player.Tap("Top Floor");
        AwaitText("Small, loud and always full.");
        player.Tap("Leaderboard");
        player.WaitForView("Events/StatusLeaderboardDialog");
        // The view can be there before its rows, and the next round taps this row.
        player.WaitFor("Top Floor");
    }
}

} // namespace
} // namespace Pellory
