/*
 * Plays one round of mutual timer help between the player, who taps through the interface, and a
 * crewmate, who acts through direct server requests. Each side's help is checked where the other
 * would notice it: in the mate's saved completion date and in the player's own list.
 */
#include "tests/journeys/launch_fixture.h"
#include "ui/views/view_manager.h"

namespace Pellory {
namespace {

using TimerHelpJourney = LaunchTest;

TEST_F(TimerHelpJourney, CrewMatesShortenEachOthersConstructions) {
    StartNewGame();
    const LocalServer::TestPlayer mate = server.CreatePlayer();
    const auto asMate = [&](const std::string& path, const ValueDictionary& parameters) {
        // A failed request doesn't stop the test, so the path is printed to tell which one it was.
        EXPECT_EQ(server.Post("game/" + path, parameters, mate.accessToken).status, 200) << path;
    };
    const auto kitchenDue = [&] { return server.Saved("constructions.2.completion_date", mate.userId).As<int64_t>(); };

    // The mate asked before the player joined.
    server.ChangePlayer(R"({"group_info": {"group_id": 1}, "user": {"username": "Willow"},
                            "user_lands": {"1": {"building_level": 3}, "2": {"building_level": 2}}})",
                        mate.userId);
    asMate("city/start_building_construction/",
           {{"land_id", 2}, {"building_id", 2}, {"building_level", 3}, {"use_points", true}});
    asMate("timer/request_timer_helps/", {{"timer_type", 1}, {"scope_id", 2}});
    server.ChangePlayer(R"({"group_info": {"group_id": 1}})");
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
    // The date has to be read before the tap, as the check below measures how far one help moves
    // it.
    const int64_t due = kitchenDue();
    player.Tap("Help");
    Await([&] { return !player.Sees("Willow"); });
    EXPECT_EQ(kitchenDue(), due - 60);
    // The player's own request is still open here, but it is not one that the player can help
    // with.
    EXPECT_FALSE(player.CanTap("Help All"));

    asMate("timer/send_timer_helps/", {});
    AwaitText("1 / 5");
    player.PressBack();
    player.WaitFor("Complete");
    player.Tap("Complete");
    Await([&] { return !player.Sees("Timer Help"); });
    // The construction raised the land by one level, which also shows that the help didn't replace
    // its completion.
    EXPECT_EQ(server.Saved("user_lands.1.building_level"), 2);
}

} // namespace
} // namespace Pellory
