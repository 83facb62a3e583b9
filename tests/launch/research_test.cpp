/*
 * These tests play the research feature through the real user interface against a local server
 * that the test controls. Each test starts a new game, opens research from the menu or presents a
 * popup by its path, and then alternates taps with waits. The fixture's helpers wait on the
 * client's own stores, so a step goes on only when the server's answer has reached the client.
 * Steps build on each other: a research must be in the store before it can be hurried or
 * completed, and a desk must be free before the next one starts.
 */
#include "game/common/unfolding/unfolding_service.h"
#include "game/inventory/model/bank_store.h"
#include "game/research/model/requirement_store.h"
#include "game/research/model/requirement_user_data_utils.h"
#include "tests/launch/launch_fixture.h"
#include "ui/views/view_manager.h"

namespace Pellory {
namespace {

constexpr const char* list = "Research/ResearchListDialog";
constexpr const char* tree = "Research/ResearchCategoryDialog";
constexpr const char* upgrade = "Research/ResearchTierupPopup";
constexpr int localGossip = 101;
constexpr int studyHabits = 301;
constexpr int powerTools = 302;

class ResearchLaunch : public LaunchTest {
protected:
    void OpenResearchFromTheMenu() {
        player.Tap("Menu");
        player.Tap("Research");
    }

    // Raises the level on the server only, then waits until the client has unfolded research.
    // Without the wait, the next tap on the menu entry could still meet the locked feature.
    void RaiseTheLivingRoom() {
        server.SetLivingRoom(2);
        Await([] { return UnfoldingService::IsUnfolded(UnfoldingStep::RESEARCH); });
    }

    // Expects a popup with a "Start" button to be open. The research counts as started when the
    // store holds an entry under its id, which is also what later steps rely on.
    void Start(int researchId) {
        player.Tap("Start");
        Await([=] { return RequirementStore::Instance().researches.Get(researchId) != nullptr; });
        player.Settle();
    }

    // Waits for exactly this level, so a research that went further would never satisfy it.
    void AwaitLevel(int researchId, int level) {
        Await([=] { return RequirementUserDataUtils::GetUserRequirementSafe(researchId)->level == level; });
    }

    size_t LitSegments() { return player.Find("Active Connections").Children().size(); }
};

TEST_F(ResearchLaunch, AppearsWithItsFeatureAndRunsFromStartToBoost) {
    // Empties the shop, so that the player can't buy a second research slot there.
    server.Answer("game/android/get_products/");
    StartNewGame();
    player.Tap("Menu");
    player.WaitForView("Hud/MainMenu");
    player.Tap("Research");
    EXPECT_FALSE(player.SeesView(list)) << "but how it is unlocked";
    // Goes back twice, past the explanation and the menu, because OpenResearchFromTheMenu begins
    // by tapping "Menu" again.
    player.PressBack();
    player.PressBack();

    RaiseTheLivingRoom();
    OpenResearchFromTheMenu();
    player.WaitForView(list);
    player.SaveScreenshot("research_list");
    player.Tap("Home Improvement");
    player.WaitForView(tree);

    player.Tap("Power Tools");
    player.WaitFor("Lv 1 Study Habits");
    // Power Tools needs level 1 of Study Habits, so this tap must explain the condition instead of
    // starting anything. "Go to Research" then leads to Study Habits, which is what gets started
    // below.
    player.Tap("Start");
    player.WaitFor("Complete level 1 of Study Habits in Pellory Academy to unlock Power Tools");
    player.SaveScreenshot("research_unmet");
    player.Tap("Go to Research");
    player.WaitFor("Level 1 Rewards");
    player.SaveScreenshot("research_upgrade");
    player.Tap("All Levels");
    EXPECT_TRUE(player.Sees("+30.0%"));
    player.Tap("Rewards");
    player.WaitFor("Gems");
    Start(studyHabits);
    EXPECT_EQ(server.Saved("resources.1.amount"), 1950);
    player.Tap("Details");
    player.SaveScreenshot("research_countdown");

    player.WaitFor("Ready!");
    player.input.Tap(player.Find("Complete"));
    // The burst of the reward passes quickly, so the test polls for its number and takes the
    // picture 0.4 seconds later.
    Await([&] { return player.Sees("10"); });
    Play(0.4);
    player.SaveScreenshot("research_burst");
    EXPECT_EQ(BankStore::Instance().Points(), 210);
    player.WaitFor("Tap to continue");
    player.Tap("Tap to continue");
    Await([&] { return player.CanTap("Close"); });
    player.Tap("Close");

    // Study Habits makes other researches faster by a tenth. So Power Tools takes 27 seconds instead of 30.
    player.WaitFor("00:00:27");
    Start(powerTools);
    player.Tap("Close");
    EXPECT_EQ(LitSegments(), 7u) << "both branches, which share their last step";
    player.SaveScreenshot("research_tree_lit");

    // Power Tools still occupies the only slot, and the shop is empty, so this start is refused.
    // "Go there" leads to the running research, whose 27 seconds are less than the minute that one
    // token takes off.
    player.Tap("Power Naps");
    player.Tap("Start");
    player.WaitFor("No Available Research Slot");
    player.Tap("Go there");
    player.Tap("Use Token");
    player.TapInCell("1 Minute Speedup", "Use");
    player.WaitFor("Complete");
    player.Tap("Complete");
    AwaitLevel(powerTools, 1);
}

TEST_F(ResearchLaunch, PointsFinishAResearchAndScreensMayCloseOnTheirCalls) {
    StartNewGame({.livingRoom = 2});
    // Takes away the items 101 to 104, so that the speed-up further down is paid with points.
    server.ChangePlayer(R"({"user_items": {"101": {"count": 0}, "102": {"count": 0}, "103": {"count": 0},
                                          "104": {"count": 0}}})");
    // Closes every view while a call is under way, so that its answer arrives when the screen that
    // asked is gone. The requests are counted before the tap, and the views are dismissed only
    // after the count has risen. Otherwise they might close before the call was sent.
    const auto closeWhileInFlight = [&](const char* path, const char* label) {
        server.Inject(path, LocalServer::Fault::Delay());
        const int before = CountRequests(path);
        player.Tap(label);
        Await([&] { return CountRequests(path) > before; });
        ViewManager::Instance().DismissAllNavigableViews();
        player.Settle();
        server.ReleaseDelayed();
    };

    OpenResearchFromTheMenu();
    player.Tap("View");
    closeWhileInFlight("game/requirement/start_research/", "Start");
    AwaitText("Study Habits level 1 is ready to complete!");
    OpenResearchFromTheMenu();
    player.SaveScreenshot("research_list_ready");
    closeWhileInFlight("game/requirement/complete_research/", "Complete");
    AwaitLevel(studyHabits, 1);

    ViewManager::Instance().PresentView(upgrade, "sub_dialog", {powerTools});
    player.WaitFor("Start");
    Start(powerTools);
    player.Tap("Speed Up");
    player.WaitFor("Speed up for");
    const auto points = BankStore::Instance().Points();
    closeWhileInFlight("game/requirement/complete_research_with_points/", "Yes");
    AwaitLevel(powerTools, 1);
    // Checks that points were spent, but not how many.
    EXPECT_LT(BankStore::Instance().Points(), points);
    player.Settle();
    EXPECT_TRUE(player.CanTap("Menu"));
}

TEST_F(ResearchLaunch, AStudyThatHasEndedIsCompletedBeforeADeskIsRented) {
    StartNewGame({.livingRoom = 3});
    ViewManager::Instance().PresentView(upgrade, "sub_dialog", {studyHabits});
    player.WaitFor("Start");
    Start(studyHabits);
    player.PressBack();
    // Lets the study run out while no popup is open. Its desk is still taken, because nobody has
    // completed it.
    Skip(600);
    ViewManager::Instance().PresentView(upgrade, "sub_dialog", {localGossip});
    player.WaitFor("Start");
    player.Tap("Start");
    player.WaitFor("Complete");
    player.Tap("Complete");
    AwaitLevel(studyHabits, 1);
    // Returns to the popup of the other research, which has to be started again now that the desk
    // is free.
    player.PressBack();
    player.WaitFor("Start");
    Start(localGossip);
}

TEST_F(ResearchLaunch, NoDeskIsForRentOnceThereIsASecond) {
    StartNewGame({.livingRoom = 3});
    OpenResearchFromTheMenu();
    player.WaitFor("Add a Desk");
    // Grants research 305 on the server while the list is open. The offer must vanish without the
    // list being reopened.
    server.ChangePlayer(R"({"user_requirements": {"305": {"requirement_id": 305, "level": 1}}})");
    Await([&] { return !player.Sees("Add a Desk"); });
}

TEST_F(ResearchLaunch, ASecondDeskIsRentedOnTheSpotAndVideosHurryBothResearches) {
    constexpr int oddJobs = 201;
    StartNewGame({.livingRoom = 3});
    ViewManager::Instance().PresentView(upgrade, "sub_dialog", {localGossip});
    player.WaitFor("Start");
    Start(localGossip);
    player.PressBack();
    OpenResearchFromTheMenu();
    player.Tap("Add a Desk");
    player.WaitForView("Research/SecondResearchPurchasePopup");
    // Leaves the offer, the list and the menu, one after the other. The offer must appear again
    // below, when a start finds no free desk.
    player.PressBack();
    player.PressBack();
    player.PressBack();
    ViewManager::Instance().PresentView(upgrade, "sub_dialog", {oddJobs});
    player.WaitFor("Start");
    player.Tap("Start");
    player.WaitForView("Research/SecondResearchPurchasePopup");
    player.WaitFor("Borrowed Desk");
    player.Settle();
    player.SaveScreenshot("research_second_desk");
    player.Tap("60");
    player.Tap("Yes");
    player.WaitFor("Continue");
    player.Tap("Continue");
    // Renting doesn't start the research by itself, so "Start" is tapped once more. The first
    // research must still be running beside it.
    Start(oddJobs);
    EXPECT_TRUE(RequirementStore::Instance().researches.Contains(localGossip));

    player.Tap("Speed Up");
    player.Tap("Watch");
    player.WaitFor("Complete");
    player.Tap("Complete");
    AwaitLevel(oddJobs, 1);
    player.WaitFor("Tap to continue");
    player.Tap("Tap to continue");
    player.PressBack();
    // The first video ended only the research whose popup was open. The other one is hurried from
    // the list of timers.
    player.Tap("Timers");
    player.SaveScreenshot("research_video");
    player.Tap("Watch Video");
    player.WaitFor("Complete");
    player.Tap("Complete");
    AwaitLevel(localGossip, 1);
}

} // namespace
} // namespace Pellory
