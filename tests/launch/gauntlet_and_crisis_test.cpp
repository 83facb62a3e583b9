/*
 * Runs two kinds of timed events: a gauntlet of rounds with medals, and a crisis that opens its
 * own screen. The tests move quests forward in the local server's state, through `ForRunsOf` with
 * `FinishTasks` or `FinishStage`, and the client has to notice and offer the rewards.
 * `FinishTasks` leaves the collecting to the player, whereas `FinishStage` also completes the
 * stage on the server. Time passes through `Skip`, or through the clock while the game is closed.
 */
#include "localserver/events/gauntlet.h"
#include "localserver/story/quest_run.h"
#include "tests/launch/launch_fixture.h"

namespace Pellory {
namespace {

using LocalServer::Fault;
using LocalServer::QuestRun;

constexpr const char* crisisScreen = "Events/CrisisQuestTaskStageDialog";
constexpr const char* completePath = "game/quests/complete_story_quest_stage/";

/// Plays the quests of events. The test completes their tasks on the server, as if the player had done them.
class GauntletAndCrisisLaunch : public LaunchTest {
protected:
    // Applies the action to those of player 1's running quests whose ids are listed. An id that
    // isn't running is passed over without an error. The action is a plain function pointer, so it
    // can't capture anything.
    void ForRunsOf(const std::vector<int>& questIds, void (*action)(const QuestRun&)) {
        server.WithState([&](LocalServer::State& state) {
            for (const QuestRun& run : QuestRun::RunningOf({state, 1})) {
                if (std::ranges::find(questIds, run.Quest().Get("quest_id").As<int>()) != questIds.end())
                    action(run);
            }
        });
    }

    static void FinishTasks(const QuestRun& run) {
        for (const Value& task : run.Stage().Get("tasks").AsList()) {
            // Sets the progress to the full amount. A task without a whole-number amount is left
            // as it is.
            if (const auto amount = task.Get("amount").TryAs<int>())
                run.SetProgress(task, *amount);
        }
    }

    static void FinishStage(const QuestRun& run) {
        FinishTasks(run);
        run.CompleteStage();
    }

    /// `WaitFor` doesn't wait for this button, since the rooms behind the screen also have a node named "Collect".
    void AwaitCollectButton() {
        Await([&] { return player.CanTap("Collect"); });
    }

    // Every collected reward opens this view. It has to be gone before the next step, because it
    // lies over the buttons that are tapped next.
    void CloseReveal() {
        player.WaitForView("Inventory/SummaryRewardReveal");
        player.PressBack();
        Await([&] { return !player.SeesView("Inventory/SummaryRewardReveal"); });
    }
};

TEST_F(GauntletAndCrisisLaunch, AGauntletIsWorkedThroughDayByDayForTheHeroAtItsEnd) {
    StartNewGame({.livingRoom = 3});
    player.Tap("What's On");
    EXPECT_FALSE(player.Sees("Lane Games"));
    // The event begins while the tray is open and must appear there without reopening it.
    server.WithState([](LocalServer::State& state) { LocalServer::BeginGauntlet({state, 1}); });
    player.WaitFor("Lane Games");
    player.SaveScreenshot("gauntlet_event");
    player.Tap("Lane Games");
    player.WaitFor("Collect Coins or Snacks from your rooms twice");
    player.SaveScreenshot("gauntlet_tasks");
    player.Tap("Round 2");
    AwaitText("Round 2 hasn't started yet!");
    player.SaveScreenshot("gauntlet_locked_day");
    player.Tap("Milestone");
    player.WaitForView("Common/RewardGridPopup");
    player.SaveScreenshot("gauntlet_milestone");
    player.Tap("Okay");
    player.Tap("Star Prize");
    player.WaitFor("Otto");
    player.SaveScreenshot("gauntlet_hero");
    player.PressBack();

    ForRunsOf({11}, &FinishTasks);
    AwaitCollectButton();
    // The first attempt is refused and must leave the button usable, so that the reward can be
    // collected again. The second is held back to look at the screen while the request is under
    // way.
    server.Inject(completePath, Fault::Refuse("Not yet"));
    player.Tap("Collect");
    player.WaitFor("Not yet");
    player.PressBack();
    server.Inject(completePath, Fault::Delay());
    player.Tap("Collect");
    // The button may not be tapped again while the answer is outstanding.
    EXPECT_FALSE(player.CanTap("Collect"));
    server.ReleaseDelayed();
    CloseReveal();
    player.Tap("Errands");
    player.WaitForView("Events/DurationQuestListDialog");
    player.PressBack();
    ForRunsOf({12}, &FinishTasks);
    player.Tap("Outdoors");
    AwaitCollectButton();
    player.Tap("Collect");
    CloseReveal();
    player.WaitFor("Collect Medal");
    player.SaveScreenshot("gauntlet_medal");
    // This label stays as long as a medal is waiting and goes when it has been collected.
    EXPECT_TRUE(player.Sees("Collect Medals")) << "outside of the tray";
    player.Tap("Collect Medal");
    CloseReveal();
    EXPECT_FALSE(player.Sees("Collect Medals"));

    Skip(300);
    // The tap is part of the condition, so it is repeated until the round has opened. A single tap
    // that came too early would only bring the message that it hasn't started.
    Await([&] {
        player.Tap("Round 2");
        return player.Sees("Collect Coins or Snacks from your rooms 3 times");
    });
    player.SaveScreenshot("gauntlet_next_day");

    // This stage is completed without the client collecting it, right before the game closes. The
    // hour then passes on the server alone, so after the restart the client has to show progress
    // it never saw happen.
    ForRunsOf({12}, &FinishStage);
    Quit();
    clock.SetUtcNow(clock.UtcNow().AddSeconds(3600));
    server.RunDueEvents();
    Launch();
    AwaitGame();
    player.Tap("What's On");
    player.WaitFor("Lane Games");
    player.Tap("Lane Games");
    player.WaitFor("20/100");
    player.Tap("Outdoors");
    player.WaitFor("1 / 1"); // This task was completed before the game was closed.

    Skip(300);
    // Each pass completes one stage of every listed quest that is still running, so quests of up
    // to three stages are brought to their end.
    for (int stage = 0; stage < 3; ++stage)
        ForRunsOf({11, 12, 21, 22}, &FinishStage);
    player.Tap("Round 3");
    ForRunsOf({31}, &FinishTasks);
    AwaitCollectButton();
    player.Tap("Collect");
    CloseReveal();
    // The silver medal comes first, then the gold one. The second button is waited for only after
    // the first reveal has closed.
    for (int medal = 0; medal < 2; ++medal) {
        player.WaitFor("Collect Medal");
        player.Tap("Collect Medal");
        player.WaitForView("Inventory/SummaryRewardReveal");
        player.SaveScreenshot(medal == 0 ? "gauntlet_silver" : "gauntlet_gold");
        CloseReveal();
    }
    player.WaitFor("100/100");
    player.SaveScreenshot("gauntlet_over");
    player.Tap("Close");
    EXPECT_FALSE(player.Sees("Lane Games"));
}

TEST_F(GauntletAndCrisisLaunch, ACrisisOpensByItselfAndIsAvertedOrRunsOut) {
    StartNewGame({.livingRoom = 4});
    // Clears the start date of quest 7, so that the crisis can begin. It is used again below to
    // let the crisis happen a second time.
    constexpr const char* notYet = R"({"story_quests": {"results": {"7": {"last_started_date": null}}}})";
    server.ChangePlayer(notYet);
    player.WaitForView(crisisScreen);
    player.Settle();
    player.SaveScreenshot("crisis_begins");

    Quit();
    Launch();
    AwaitGame();
    player.Tap("What's On");
    player.WaitFor("Crisis");
    player.SaveScreenshot("crisis_in_tray");
    player.Tap("Crisis");
    player.WaitForView(crisisScreen);
    player.PressBack();
    player.Settle();
    // The button on the main screen isn't there while tasks are open. Finishing them brings up the
    // screen by itself, and closing that leaves the button as the way to the reward.
    EXPECT_FALSE(player.Sees("Crisis Quest"));
    ForRunsOf({7}, &FinishTasks);
    player.WaitForView(crisisScreen);
    player.PressBack();
    player.WaitFor("Crisis Quest");
    player.Settle();
    player.SaveScreenshot("crisis_hud");
    player.Tap("Crisis Quest");
    player.WaitFor("Collect");
    player.SaveScreenshot("crisis_averted");
    player.Tap("Collect");
    AwaitText("Burst Pipe! complete");
    Await([&] { return !player.SeesView(crisisScreen); });
    EXPECT_FALSE(player.Sees("Crisis Quest"));

    Skip(1200);
    EXPECT_FALSE(player.SeesView(crisisScreen)) << "it happens once";
    Quit();
    server.ChangePlayer(notYet);
    Launch();
    AwaitGame();
    player.WaitForView(crisisScreen);
    // No task is finished this time, so the skipped time carries the crisis past its end.
    Skip(300);
    player.WaitFor("This quest wasn't finished in time");
    player.SaveScreenshot("crisis_lost");
}

} // namespace
} // namespace Pellory
