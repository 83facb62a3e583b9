/*
 * Plays one story quest from its first conversation to its last through the client, and then lets
 * more time pass until the client asks the server again to start story quests. Screen texts tell
 * the test when to go on, and requests counted at the server show what the client really sent. The
 * steps lean on each other: each tap needs the screen that the one before it has opened.
 */
#include "tests/launch/launch_fixture.h"

namespace Pellory {
namespace {

class StoryLaunch : public LaunchTest {
protected:
    /// Changes the player's snacks on the server. Waits until the client shows the new amount, because the client
    /// decides what the player can afford.
    void SetSnacks(int amount) {
        // `Format` turns doubled braces into single ones, so 51 gives {"resources": {"2":
        // {"amount": 51}}}.
        server.ChangePlayer(Format(R"({{"resources": {{"2": {{"amount": {0}}}}}}})", amount));
        player.WaitFor(std::to_string(amount));
    }

    /// Taps through the conversation until the control with this label can be tapped.
    void ListenFor(std::string_view label) {
        Await([&] {
            // The condition runs again and again, so each round moves the conversation on by one
            // tap at most.
            if (player.CanTap("Conversation"))
                player.Tap("Conversation");
            return player.CanTap(label);
        });
    }
};

TEST_F(StoryLaunch, TheHousewarmingIsPlayedToItsEndWhileANewDayBegins) {
    const char* autoStart = "game/quests/start_story_quests/";
    StartNewGame({.hasDailyQuests = true, .livingRoom = 2});
    Await([&] { return CountRequests(autoStart) == 1; });
    player.Tap("Begin");
    AwaitText("Our own front door!");
    ListenFor("Claim");
    player.Tap("Claim");

    ListenFor("A proper feast!");
    // The answer costs 100 snacks: 51 are too few, and 456 leave the 356 that are checked below.
    SetSnacks(51);
    player.Tap("A proper feast!");
    player.WaitFor("Not Enough Snacks");
    player.SaveScreenshot("story_unaffordable");
    player.PressBack();
    SetSnacks(456);
    player.Tap("Listen");
    ListenFor("A proper feast!");
    player.Tap("A proper feast!");
    AwaitText("Four kinds of pie!");
    EXPECT_EQ(server.Saved("resources.2.amount"), 356);
    ListenFor("Continue");
    player.SaveScreenshot("story_summary");
    player.Tap("Continue");

    player.Tap("Quest Detail");
    player.WaitFor("Do one of these tasks");
    player.SaveScreenshot("story_tasks");
    player.Tap("Choose");
    player.Tap("Second Choice");
    player.Tap("Welcome!");
    Await([&] { return !player.SeesView("Heroes/RazezeChoiceDialog"); });
    player.PressBack();
    player.Tap("Collect");
    Await([&] { return player.CanTap("Claim"); });
    player.Tap("Claim");

    ListenFor("Story So Far");
    player.WaitFor("The Doorbell");
    player.SaveScreenshot("story_timed_stage");
    Skip(240);
    player.WaitFor("This quest wasn't finished in time");
    player.SaveScreenshot("story_out_of_time");
    player.PressBack();
    player.Tap("Listen");
    AwaitText("nothing's ready");
    player.Settle();
    player.SaveScreenshot("story_party");
    Await([&] {
        if (player.CanTap("Conversation"))
            player.Tap("Conversation");
        return CountRequests("game/conversation/complete_conversation/") == 1;
    });

    player.Settle();
    // Counted only now, so that requests from before the skip can't end the last wait.
    const int started = CountRequests(autoStart);
    Skip(600);
    Await([&] { return CountRequests(autoStart) > started; });
}

} // namespace
} // namespace Pellory
