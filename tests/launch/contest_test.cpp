/*
 * Plays contests through the game's interface against the local server: one from its announcement
 * to its rewards, one that scores a submitted home, one that asks for an invitation, and one
 * between crews. Taps and waits go through the player object, while rivals' scores, balances and
 * crew membership are set on the server, so that the client has to learn of them from there.
 * Within a test the order matters, because views stay open and time runs on from step to step.
 */
#include "localserver/events/contests.h"
#include "tests/launch/launch_fixture.h"

namespace Pellory {
namespace {

using LocalServer::Fault;

constexpr const char* collectPath = "game/competition/collect_rewards/";
constexpr const char* snapshotPath = "game/equipment/land/snapshot";
// These are user ids of neighbours on the local server. The player's own id is 1, as the calls
// below show.
constexpr int hazel = 900001, basil = 900005;
constexpr int openHouse = 2;

class ContestLaunch : public LaunchTest {
protected:
    /// Sets a player's points in one run of a contest. `contest` is the id of the run: the contest's id, plus 100 for
    /// each earlier run.
    void ScoreFor(int userId, int contest, int points) {
        server.WithState(
            [&](LocalServer::State& state) { LocalServer::SetPointsInContest({state, userId}, contest, points); });
    }
    // Works from wherever the test stands: the menu is opened only if the contests can't be tapped
    // directly. Returns once the list is showing, so that callers can look into its cells at once.
    void OpenList() {
        if (!player.CanTap("Contests"))
            player.Tap("Menu");
        player.Tap("Contests");
        player.WaitForView("Events/CompetitionListDialog");
    }
};

TEST_F(ContestLaunch, AContestIsAnnouncedWonAndOver) {
    StartNewGame({.livingRoom = 2});
    player.Settle();
    player.SaveScreenshot("contest_hud");
    OpenList();
    // The contest begins while the test waits. The open list must pass from "Starts in" to "Ends
    // in" by itself, since nothing reopens it.
    Await([&] { return player.SeesInCell("Best-kept House", "Starts in"); });
    player.SaveScreenshot("contests_upcoming");
    Await([&] { return player.SeesInCell("Best-kept House", "Ends in"); });
    player.SaveScreenshot("contests_running");

    player.Tap("Best-kept House");
    player.ScrollTo("Details", "Around the House");
    player.SaveScreenshot("contest_details");
    player.ScrollTo("Details", "Away from Home");
    player.Tap("Around the House");
    player.WaitFor("Start a room upgrade");
    player.SaveScreenshot("contest_ways");
    player.PressBack();
    player.Tap("Star");
    player.WaitForView("Events/CompetitionRewardsDialog");
    player.Settle();
    player.SaveScreenshot("contest_star_rewards");
    player.PressBack();
    player.PressBack();
    player.PressBack();

    // Both scores belong to the first run of contest 1, so its id has no hundreds added. The
    // construction below is also requested on the server directly, without a tap.
    ScoreFor(hazel, 1, 90);
    ScoreFor(1, 1, 45);
    server.Perform(1, "game/city/start_building_construction/",
                   {{"land_id", 2}, {"building_id", 2}, {"building_level", 2}});
    OpenList();
    Await([&] { return player.SeesInCell("Best-kept House", "Collect"); });
    player.SaveScreenshot("contest_star_ready");
    // The refusal is used up by the first tap, so the same button must work again once the message
    // is closed.
    server.Inject(collectPath, Fault::Refuse("Not yet"));
    player.TapInCell("Best-kept House", "Collect");
    player.WaitFor("Not yet");
    player.Tap("Okay");
    // Reads the coins after the refused attempt, so that the difference of exactly 100 comes from
    // the second tap.
    const int coins = server.Saved("resources.1.amount").As<int>();
    player.TapInCell("Best-kept House", "Collect");
    Await([&] { return !player.SeesInCell("Best-kept House", "Collect"); });
    EXPECT_EQ(server.Saved("resources.1.amount").As<int>(), coins + 100);

    player.Tap("Best-kept House");
    player.Tap("Leaderboard");
    player.WaitFor("Hazel");
    player.Settle();
    player.SaveScreenshot("contest_leaderboard");
    player.PressBack();
    // Skips past the end of the contest. The earlier reward is already collected, so the button
    // that returns now stands for the rank, and it must still be there after a restart.
    Skip(600);
    Await([&] { return player.SeesInCell("Best-kept House", "Over"); });
    Await([&] { return player.SeesInCell("Best-kept House", "Collect"); });
    player.SaveScreenshot("contest_over");

    Quit();
    Launch();
    AwaitGame();
    OpenList();
    EXPECT_TRUE(player.SeesInCell("Best-kept House", "Collect")) << "for the rank";
}

TEST_F(ContestLaunch, AHomeIsSubmittedAndAnInvitationBought) {
    StartNewGame({.livingRoom = 2});
    OpenList();
    player.Tap("Open House");
    player.Tap("Submit");
    player.WaitForView("Events/CompetitionSubmitScorePopup");
    player.Settle();
    player.SaveScreenshot("contest_submit");
    // A refused snapshot must show the server's message and leave the player able to submit again.
    server.Inject(snapshotPath, Fault::Refuse("The judges are asleep."));
    player.Tap("Submit");
    player.WaitFor("The judges are asleep.");
    player.PressBack();
    player.Tap("Submit");
    AwaitText("You've submitted your score!");
    // Asks the server rather than the screen. The exact score isn't fixed here; it only has to be
    // above zero.
    server.WithState(
        [](LocalServer::State& state) { EXPECT_GT(LocalServer::PointsInContest({state, 1}, openHouse), 0); });
    player.Settle();
    player.SaveScreenshot("contest_submitted");
    player.PressBack();

    ScoreFor(1, 3, 70);
    server.ChangePlayer(R"({"bank_account": {"points": 500}})");
    player.Tap("Garden Ball");
    player.Settle();
    player.SaveScreenshot("contest_locked");
    player.Tap("Invitation");
    player.WaitFor("Ball Invitation");
    player.Settle();
    player.SaveScreenshot("contest_invitation");
    player.Tap("40");
    player.Tap("Yes");
    Await([&] { return CountRequests("game/purchase/buy_local_store_product/") == 1; });
    player.Settle();
    player.SaveScreenshot("contest_invited");
}

TEST_F(ContestLaunch, ACrewPullsTogether) {
    StartNewGame({.livingRoom = 2});
    Skip(300);
    OpenList();
    Await([&] { return player.SeesInCell("Crew Tug of War", "Ends in"); });
    player.Tap("Crew Tug of War");
    player.Tap("Leaderboard");
    player.Tap("My Crew");
    player.WaitFor("Here you'll see how much each Crewmate adds to your Crew's score.");
    player.SaveScreenshot("contest_without_a_crew");
    player.PressBack();

    server.JoinCrew(1);
    // Run 104 is contest 4 after one earlier run (4 + 100). The crew's score is the player's 50
    // plus Hazel's 90, which gives the 140 awaited below. Basil's 100 must stay out of it.
    ScoreFor(1, 104, 50);
    ScoreFor(hazel, 104, 90);
    ScoreFor(basil, 104, 100);
    player.PressBack();
    OpenList();
    Await([&] { return player.SeesInCell("Crew Tug of War", "Collect"); });
    player.Tap("Crew Tug of War");
    player.WaitFor("140 points");
    // Raises the crew's score to 50 + 110 = 160 while the contest is open. Once the leaderboard
    // has been shown, the details must agree with it at once, so that check doesn't wait.
    ScoreFor(hazel, 104, 110);
    player.Tap("Leaderboard");
    player.WaitFor("Night Owls");
    player.Tap("Details");
    EXPECT_TRUE(player.Sees("160 points")) << "as the leaderboard says";
    player.Tap("Leaderboard");
    player.WaitFor("Night Owls");
    player.Settle();
    player.SaveScreenshot("contest_crews");
    player.Tap("My Crew");
    player.WaitFor("Hazel");
    player.Settle();
    player.SaveScreenshot("contest_contributions");
    player.TapInCell("Hazel", "Avatar");
    player.WaitFor("Soup at six. Bring a spoon!");
}

} // namespace
} // namespace Pellory
