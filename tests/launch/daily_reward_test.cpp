/*
 * Collects the daily reward from the button on the main screen and from its own view, over several
 * days. Days pass by changing the time of the next reward in the server's state, after which the
 * client must notice by itself that the countdown has run out. Amounts and the current day are
 * read from the server, while the buttons show what the client believes.
 */
#include "tests/launch/launch_fixture.h"

namespace Pellory {
namespace {

using LocalServer::Fault;
constexpr const char* collectPath = "game/check_in/collect_user_check_in_reward";

class DailyRewardLaunch : public LaunchTest {
protected:
    /// Sets the countdown to the next reward to three seconds.
    void LetTheDayPass() {
        // The time is measured by the server's own clock. Since the reward isn't ready at once,
        // callers have to wait for the button after this.
        server.WithState([](LocalServer::State& state) {
            LocalServer::Player(state, 1).Rows("check_in_reward_status")["next_check_in_time"] = state.Now() + 3;
        });
    }
};

TEST_F(DailyRewardLaunch, ItIsCollectedFromTheHudAndFromItsViewDayAfterDay) {
    StartNewGame();
    // Falls back to 0, because a player without any of these items may have no entry for them.
    const auto speedups = [&] { return server.Saved("user_items.102.count").AsOr(0); };
    const int before = speedups();
    player.SaveScreenshot("daily_reward_hud");
    // Holds back the answer so that the second tap comes while the first request is under way. One
    // request and a gain of exactly 3 show that this tap had no effect.
    server.Inject(collectPath, Fault::Delay());
    player.Tap("Daily Reward");
    player.Tap("Daily Reward");
    server.ReleaseDelayed();
    Await([&] { return !player.CanTap("Daily Reward"); });
    EXPECT_EQ(speedups(), before + 3);
    EXPECT_EQ(CountRequests(collectPath), 1);
    player.WaitFor("5 Minute Speedup");
    player.SaveScreenshot("daily_reward_first");
    player.PressBack();
    player.SaveScreenshot("daily_reward_hud_waiting");

    player.Tap("Menu");
    player.Tap("Daily Reward");
    player.WaitFor("Next reward in");
    player.SaveScreenshot("daily_reward_waiting");
    LetTheDayPass();
    Await([&] { return player.CanTap("Collect"); });
    player.SaveScreenshot("daily_reward_ready");

    // A refused collection must leave the reward available, so the same button is tapped again.
    server.Inject(collectPath, Fault::Refuse("Not today"));
    player.Tap("Collect");
    player.WaitFor("Not today");
    player.PressBack();
    player.Tap("Collect");
    player.WaitFor("Next reward in");
    EXPECT_TRUE(player.SeesView("Events/DailyLoginDialog")) << "since that day is no milestone";

    // This day does bring a milestone: the view gives way to a chest and has to return once that
    // is closed.
    LetTheDayPass();
    Await([&] { return player.CanTap("Collect"); });
    player.Tap("Collect");
    Await([&] { return !player.SeesView("Events/DailyLoginDialog"); });
    Play(2);
    player.SaveScreenshot("daily_reward_chest");
    player.PressBack();
    player.WaitForView("Events/DailyLoginDialog");
    player.SaveScreenshot("daily_reward_milestone_passed");

    Quit();
    Launch();
    AwaitGame();
    // Today's reward was collected before the restart, so the button must not come back with the
    // new session.
    EXPECT_FALSE(player.CanTap("Daily Reward"));
    // Jumps to day 7 instead of playing the days between. Once it is collected, the count must
    // begin again at 1.
    server.ChangePlayer(R"({"check_in_reward_status": {"next_check_in_day": 7}})");
    LetTheDayPass();
    Await([&] { return player.CanTap("Daily Reward"); });
    player.Tap("Daily Reward");
    Await([&] { return !player.CanTap("Daily Reward"); });
    Play(2);
    player.SaveScreenshot("daily_reward_last");
    player.PressBack();
    LetTheDayPass();
    Await([&] { return player.CanTap("Daily Reward"); });
    EXPECT_EQ(server.Saved("check_in_reward_status.next_check_in_day"), LocalServer::Value(1)) << "after the last";
}

} // namespace
} // namespace Pellory
