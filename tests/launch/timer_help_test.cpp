/*
 * Lets the player and Willow, a crewmate whom the server acts for, shorten each other's timers.
 * The player first helps with Willow's kitchen, and then gets help with three constructions and a
 * research, asking from a different screen each time. A request has to reach the server before
 * Willow answers, since her help goes to requests that are already open.
 */
#include "tests/launch/room_fixture.h"
#include "ui/views/view_manager.h"

namespace Pellory {
namespace {

using TimerHelpLaunch = RoomLaunchTest;

constexpr int willow = 900002;
constexpr const char* requestPath = "game/timer/request_timer_helps/";

TEST_F(TimerHelpLaunch, CrewMatesShortenEachOthersConstructions) {
    StartNewGame();
    // Willow asks for help before the player joins her crew.
    server.Perform(willow, "game/city/start_building_construction/",
                   {{"land_id", 2}, {"building_id", 2}, {"building_level", 3}, {"use_points", true}});
    server.Perform(willow, requestPath, {{"timer_type", 1}, {"scope_id", 2}});
    // Reads the saved date anew at each call, so that the values before and after the help can be
    // compared.
    const auto kitchenDue = [&] { return server.Saved("constructions.2.completion_date", willow).As<int64_t>(); };
    server.JoinCrew(1);
    Await([&] { return player.Sees("Timer Help"); });

    player.Tap("Timers");
    player.Tap("Go");
    player.Tap("Start");
    player.WaitFor("Get Help");
    player.Tap("Get Help");
    Await([&] { return !player.Sees("Get Help"); });
    ViewManager::Instance().DismissAllNavigableViews();
    player.Settle();

    player.Tap("Timer Help");
    player.SaveScreenshot("timer_help_list");
    EXPECT_TRUE(player.SeesInCell("Living Room", "0 / 5"));
    EXPECT_TRUE(player.SeesInCell("Willow", "Kitchen"));
    // Has to be read before the tap, because the help moves the date.
    const int64_t due = kitchenDue();
    player.Tap("Help");
    Await([&] { return !player.Sees("Willow"); });
    // One help takes a minute off: a timer due at 5000 is then due at 4940.
    EXPECT_EQ(kitchenDue(), due - 60);
    // Willow's request is done and the player can't help with their own, so nothing is left to
    // tap.
    EXPECT_FALSE(player.CanTap("Help All"));

    server.Perform(willow, "game/timer/send_timer_helps/");
    AwaitText("Willow has made one of your timers shorter!");
    AwaitText("Nobody in your Crew needs help right now.");
    player.PressBack();
    player.WaitFor("Complete");
    player.Tap("Complete");
    Await([&] { return !player.Sees("Timer Help"); });
    EXPECT_EQ(server.Saved("user_lands.1.building_level"), 2);

    // Asks for help and lets Willow give it. The count is taken before the tap, and Willow acts
    // only once it has grown by one. Otherwise her call could come first and find no request to
    // help with.
    const auto getHelp = [&] {
        const auto before = CountRequests(requestPath);
        player.Tap("Get Help");
        Await([&] { return CountRequests(requestPath) == before + 1; });
        server.Perform(willow, "game/timer/send_timer_helps/");
    };

    Focus("Kitchen");
    player.Tap("Upgrade");
    player.Tap("Start");
    player.WaitFor("Get Help");
    player.PressBack();
    getHelp();
    player.WaitFor("Complete");
    player.Tap("Complete");
    // The tap returns before the server has saved the new level, so this waits for it instead of
    // checking at once.
    Await([&] { return server.Saved("user_lands.2.building_level") == Value(2); });
    player.Tap("Close");
    player.Settle();

    Focus("Study");
    player.Tap("Start");
    player.WaitFor("Get Help");
    player.PressBack();
    player.PressBack();
    player.Settle();
    player.Tap("Timers");
    getHelp();
    player.WaitFor("Complete");
    player.Tap("Complete");
    // The Study ends at level 1, the Kitchen at level 2: help works for a first construction as
    // well as for an upgrade.
    Await([&] { return server.Saved("user_lands.3.building_level") == Value(1); });
    player.PressBack();
    player.Settle();

    // Starts a research, which level 2 of the Living Room has unlocked. Crewmates can help with it, as with the
    // upgrades above.
    player.Tap("Menu");
    Await([&] { return player.CanTap("Research"); });
    player.Tap("Research");
    player.Tap("Study Habits");
    player.Tap("Start");
    player.WaitFor("Get Help");
    player.PressBack();
    getHelp();
    AwaitText("is ready to complete!");
}

} // namespace
} // namespace Pellory
