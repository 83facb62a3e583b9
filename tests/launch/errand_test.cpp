/*
 * Runs errands from the offer to the reward, first the player's own and then those of a crew. Taps
 * go through the interface, faults are injected into the server to delay or refuse its answers,
 * and counted requests show which taps really reached it. The errands started early are needed to
 * the end, since they fill the limit, survive a refresh and must still be there after a restart.
 */
#include "tests/launch/room_fixture.h"
#include "ui/navigation/navigation_controller.h"

namespace Pellory {
namespace {

using LocalServer::Fault;
using ErrandLaunch = RoomLaunchTest;

constexpr const char* startPath = "game/duration_quests/start_city_quest/";
constexpr const char* collectPath = "game/duration_quests/collect_city_quest/";

TEST_F(ErrandLaunch, ErrandsAreRunForOneselfAndThenForACrew) {
    StartNewGame({.livingRoom = 2});
    Focus("Living Room");
    player.Tap("Errands");
    player.WaitFor("Water the Hedge");
    player.SaveScreenshot("errands_offer");
    player.Tap("About Rarity");
    player.WaitFor("Uncommon");
    player.SaveScreenshot("errands_rarity");
    player.PressBack();

    auto& navigation = NavigationController::Instance();
    // Sets a hint that would guide the player to starting an errand. The tap below must clear it
    // at once, even though the server's answer is still held back.
    navigation.SetNavigationTarget(New<NavigationHint>(DictionaryRef{{"name", "errand_start"}}));
    server.Inject(startPath, Fault::Delay());
    player.TapInCell("Water the Hedge", "Start");
    EXPECT_FALSE(navigation.NavigationTarget()) << "whoever found the errands by another way needs no hand";
    // Taps again before the answer has come. The count of one request shows that the errand isn't
    // started twice.
    player.TapInCell("Water the Hedge", "Start");
    server.ReleaseDelayed();
    Await([&] { return !player.SeesInCell("Water the Hedge", "Start"); });
    EXPECT_EQ(CountRequests(startPath), 1);
    player.TapInCell("Return the Ladder", "Start");
    Await([&] { return !player.SeesInCell("Return the Ladder", "Start"); });
    // With two errands under way, a third gets a message instead of a start. The client decides
    // this alone, so the count of requests stays at 2.
    player.TapInCell("Find the Missing Sock", "Start");
    AwaitText("You can only do so many things at a time!");
    player.SaveScreenshot("errands_full");
    EXPECT_EQ(CountRequests(startPath), 2);

    Skip(45);
    Await([&] { return player.SeesInCell("Water the Hedge", "Collect"); });
    player.SaveScreenshot("errands_done");
    server.Inject(collectPath, Fault::Refuse("Not yet"));
    player.TapInCell("Water the Hedge", "Collect");
    AwaitText("Not yet");
    player.Tap("Okay");
    const int snacks = server.Saved("resources.2.amount").As<int>();
    player.TapInCell("Water the Hedge", "Collect");
    // The refused attempt counts as well, so the successful one is the second request.
    Await([&] { return CountRequests(collectPath) == 2; });
    // Lets the collecting play on briefly, so that the picture catches it before the errand
    // disappears.
    Play(1.2);
    player.SaveScreenshot("errands_collecting");
    Await([&] { return !player.Sees("Water the Hedge"); });
    EXPECT_EQ(server.Saved("resources.2.amount").As<int>(), snacks + 150);

    // A refresh replaces errands that were only on offer, such as the sock, but must keep the one
    // already started.
    player.Tap("Refresh");
    Await([&] { return CountRequests("game/duration_quests/refresh_city_quests_with_rewarded_video/") == 1; });
    Await([&] { return !player.Sees("Find the Missing Sock"); });
    EXPECT_TRUE(player.Sees("Return the Ladder")) << "which is under way";

    player.Tap("Crew");
    player.WaitFor("Find a Crew");
    player.SaveScreenshot("errands_no_crew");
    // The player joins while the crew's page is open, and the page has to switch to the crew's
    // errands without being reopened.
    server.JoinCrew(1);
    player.WaitFor("Refresh");
    player.Settle();
    player.SaveScreenshot("errands_crew");
    player.ScrollTo("Errand List", "Nobody likes raisins. Remember that.");
    player.TapInCell("Bake for the Crew", "Start");
    // Asks for both, because a missing "Start" alone would also be true if the whole errand had
    // vanished from the list.
    Await([&] { return player.Sees("Bake for the Crew") && !player.SeesInCell("Bake for the Crew", "Start"); });
    player.SaveScreenshot("errands_started");

    Quit();
    Launch();
    AwaitGame();
    player.Tap("Menu");
    player.Tap("Errands");
    player.WaitFor("Return the Ladder");
}

} // namespace
} // namespace Pellory
