/*
 * Presents the leaderboard dialog, answers the calls that it sends and checks the shown text. Open
 * keeps the view whose populator IsLoaded reads, so it has to run first. One test covers rows with
 * missing parts, the other the requests of a tab that is selected again.
 */
#include "game/events/ui/leaderboard/leaderboard_dialog_populator.h"
#include "tests/game/groups/social_fixture.h"
#include "tests/journeys/journey_fixture.h"

namespace Pellory {
namespace {

constexpr const char* playersPath = "game/leaderboard/get_user_status_leaderboard/";
constexpr const char* crewsPath = "game/leaderboard/get_group_status_leaderboard/";
constexpr const char* itemPath = "game/leaderboard/get_user_counter_unit_leaderboard/";

class LeaderboardScreensTest : public WithInterface<SocialTest> {
protected:
    void Open(const ListRef& args = {}) { view = Present({"Events/StatusLeaderboardDialog", "dialog"}, args); }

    /// Whether the widget data says that the first tab is loaded.
    bool IsLoaded() const {
        const DictionaryRef data = view->GetComponent<LeaderboardDialogPopulator>()->GetData();
        return data.At("tabs").AsList()[0].Get("contents").Get("is_loaded").As<bool>();
    }

    Handle<ViewController> view;
};

TEST_F(LeaderboardScreensTest, NumbersAndNamesAreShownWhateverTheRowsLack) {
    Open();
    EXPECT_FALSE(IsLoaded());
    // The null must not keep the rows after it from being shown. Ann's names contain markup that
    // has to appear literally.
    TakeCall(playersPath).Answer(R"({"user_status_leaderboard_leaders": [
        null, {"user_id": 9, "username": "<b>Ann</b>", "rank": 12345, "score": 1500000000, "group_tag": "OWL",
               "group_name": "Owls & <i>Co</i>"},
        {"user_id": 8, "username": "Bo", "score": 1234567}]})");
    player.WaitFor("Bo");
    EXPECT_TRUE(IsLoaded());
    EXPECT_TRUE(player.SeesInCell("<b>Ann</b>", "12,345"));
    // A score of 1,500,000,000 is shortened to 1.5B, while Bo's 1,234,567 is written out.
    EXPECT_TRUE(player.SeesInCell("<b>Ann</b>", "1.5B"));
    EXPECT_TRUE(player.SeesInCell("<b>Ann</b>", "Owls & <i>Co</i>"));
    EXPECT_TRUE(player.SeesInCell("Bo", "N/A"));
    EXPECT_TRUE(player.SeesInCell("Bo", "1,234,567"));
    EXPECT_TRUE(player.Sees("—")) << "for the player, who has no entry";
}

TEST_F(LeaderboardScreensTest, ATabWithoutAnAnswerRequestsItAgainWhenItIsSelectedAgain) {
    Join(5, member);
    Open(LeaderboardDialogPopulator::BuildArgs(LeaderboardType::Group));
    TakeCall(crewsPath).Refuse("Not now");
    player.WaitFor("Loading failed. Tap “Retry” to try again.");
    player.Tap("Streams");
    TakeCall(itemPath).Refuse("Not now");
    player.Tap("Crews");
    TakeCall(crewsPath).Answer(
        R"({"group_status_leaderboard_leaders": [{"group_name": "Lost"}, {"group_id": 6, "group_name": "Foxes"}]})");
    player.WaitFor("Foxes");
    EXPECT_TRUE(player.Sees("—")) << "for the player's own crew";
    // This row has no group_id, so the tap must not open a view that would cover the tabs.
    player.Tap("Lost");
    EXPECT_TRUE(player.CanTap("Streams")) << "since nothing is known about that crew";
    player.Tap("Streams");
    TakeCall(itemPath);
    player.Tap("Crews");
    // The second crews request was answered, so selecting the tab once more must not send a third.
    EXPECT_THAT(UntakenCalls(), testing::Not(testing::Contains(crewsPath)));
}

} // namespace
} // namespace Pellory
