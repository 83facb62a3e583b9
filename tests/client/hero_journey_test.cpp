/*
 * Walks from the menu through the roster to two heroes in close-up, one with a biography and a
 * power to open and one who has yet to be met, then back out with the back key.
 */
#include "tests/journeys/launch_fixture.h"

namespace Pellory {
namespace {

using HeroJourney = LaunchTest;

TEST_F(HeroJourney, TheRosterLeadsToEveryHeroInCloseUp) {
    StartNewGame();
    player.Tap("Menu");
    player.Tap("Razezes");
    player.Tap("Information");
    EXPECT_TRUE(player.Sees("Meeting Razezes"));
    player.PressBack();

    player.Tap("Mabel");
    player.WaitFor("Heal");
    player.Tap("Bio");
    EXPECT_TRUE(player.Sees("Resident Painter"));
    // Closes the biography first, since the next button belongs to the screen beneath it.
    player.PressBack();
    player.Tap("Power");
    EXPECT_TRUE(player.Sees("Furniture and more"));
    player.PressBack();

    player.Scroll("Heroes", 900);
    player.WaitFor("Otto");
    player.Tap("All Razezes");
    player.Tap("Wren");
    player.WaitFor("Collect their Razeze Pops to meet them.");
    player.PressBack();
    player.Advance(2);
    player.SaveScreenshot("hero_journey");
    player.PressBack();
    EXPECT_TRUE(player.Sees("Roommates"));
}

} // namespace
} // namespace Pellory
