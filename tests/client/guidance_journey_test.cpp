/*
 * Follows the pointing hand along four trails: to a room upgrade, a research and two items. Each
 * starts from a hint in JSON that `Follow` gives to the navigation controller; the test then
 * checks the request or the text at the trail's end, and presses back until the menu can be tapped
 * before the next one.
 */
#include "tests/journeys/launch_fixture.h"
#include "ui/navigation/navigation_controller.h"

namespace Pellory {
namespace {

class GuidanceJourney : public LaunchTest {
protected:
    /// Taps what the hand points at, until it has led to its target.
    void Follow(std::string_view target) {
        auto& navigation = NavigationController::Instance();
        const auto goal = New<NavigationHint>(Json::Parse(target).AsDictionary());
        navigation.SetNavigationTarget(goal);
        // The loop ends once the controller has no target left. A hand that still points after
        // eight taps fails here instead of looping forever.
        for (int taps = 0; navigation.NavigationTarget(); ++taps) {
            ASSERT_LT(taps, 8) << target;
            player.WaitFor("Navigation Pointer");
            player.SaveScreenshot(Format("guidance_{0}_{1}", goal->name, taps));
            player.TapPointedAt();
            Play(0.5);
        }
    }
};

TEST_F(GuidanceJourney, AHandLeadsToARoomsUpgradeAResearchAndAnItem) {
    StartNewGame({.livingRoom = 2});
    Follow(R"({"name": "room_upgrade", "land_id": "2"})");
    while (!player.CanTap("Menu"))
        player.PressBack();
    EXPECT_EQ(CountRequests("game/city/start_building_construction/"), 1);

    Follow(R"({"name": "research_start", "category_id": "3", "research_id": "301"})");
    EXPECT_EQ(CountRequests("game/requirement/start_research/"), 1);
    while (!player.CanTap("Menu"))
        player.PressBack();

    Follow(R"({"name": "item_detail", "item_id": "102"})");
    EXPECT_TRUE(player.Sees("Takes five minutes off any timer."));
    while (!player.CanTap("Menu"))
        player.PressBack();

    Follow(R"({"name": "item_detail", "item_id": "401"})");
    EXPECT_TRUE(player.Sees("Gives a Razeze 100 experience."));
}

} // namespace
} // namespace Pellory
