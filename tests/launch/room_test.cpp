/*
 * These tests upgrade and renovate rooms, visit a neighbour and move heroes into bedrooms, all
 * through taps in the scene and the interface. A tap on a room focuses the camera and opens its
 * overlay or popup, from which a construction is started, hurried or completed. The tests compare
 * what is shown with the client's city store and with what the server has saved. Several of them
 * disturb the flow with a quit, a restart, a refusal or a delayed answer, and then check that the
 * home is as it should be.
 */
#include "game/boot/pellory_application.h"
#include "game/common/scenes/scene_transition_controller.h"
#include "game/common/ui/view_presentor_utility.h"
#include "game/home/model/city_store.h"
#include "game/home/ui/ui_home_service.h"
#include "game/realm/model/realm_service.h"
#include "observation/prerequisites/basic_prerequisite.h"
#include "observation/prerequisites/basic_prerequisite_extension.h"
#include "tests/launch/room_fixture.h"

namespace Pellory {
namespace {

using LocalServer::Fault;

constexpr const char* overlay = "Home/MainRoomOverlay";
constexpr const char* upgradePopup = "Home/RoomUpgradePopup";
constexpr const char* completePath = "game/city/complete_building_construction/";

class RoomLaunch : public RoomLaunchTest {
protected:
    // The land must be in the store and have a level, since both are dereferenced unchecked. In
    // these tests, land 1 is the living room, 2 the kitchen and 3 the study.
    static int LevelOf(int landId) { return *CityStore::Instance().userLands.At(landId)->buildingLevel; }

    // Leaves the upgrade popup open above the room's overlay. That is why callers close twice
    // before they focus another room.
    void StartUpgrading(std::string_view room) {
        Focus(room);
        player.Tap("Upgrade");
        player.Tap("Start");
        player.WaitFor("Speed Up");
    }

    // Plays on for half a second after the tap, so that the next step doesn't meet a view that is
    // still closing.
    void Close() {
        player.Tap("Close");
        Play(0.5);
    }
};

TEST_F(RoomLaunch, ARoomIsUpgradedAndAnotherWaitsForTheBuilder) {
    // Empties the shop, so that the player can't buy a second builder there.
    server.Answer("game/android/get_products/");
    StartNewGame();
    Focus("Living Room");
    player.WaitForView(overlay);
    player.SaveScreenshot("room_overlay");
    TapSlot("Living Room", "living_room_seat");
    EXPECT_TRUE(player.SeesView("Equipment/FurnitureSlotPreviewPopup"));
    EXPECT_FALSE(player.SeesView(overlay));
    player.PressBack();
    player.WaitForView(overlay);
    // Aims slightly below the slot's node, where the badge is. TapSlot would aim above it and hit
    // the furniture itself.
    TapInScene(*Room("Living Room").Find("Slots/living_room_seat"), {0, -0.1f, 0});
    EXPECT_TRUE(player.SeesView("Equipment/FurnitureSlotPreviewPopup")) << "the badge is a part of the piece";
    player.PressBack();
    player.WaitForView(overlay);
    TapInScene(*Room("Living Room").Find("Slots/living_room_picture"));
    EXPECT_TRUE(player.Sees("Seaside Print")) << "though the sofa is before it";
    player.PressBack();
    player.WaitForView(overlay);
    player.Tap("Upgrade");
    player.WaitFor("Upgrade Living Room");
    player.SaveScreenshot("room_upgrade");
    player.Tap("Start");
    // Accepts two values, because a second may pass between the start and the moment when the text
    // is read.
    Await([&] { return player.Sees("38s") || player.Sees("37s"); });
    EXPECT_EQ(server.Saved("resources.1.amount"), 1600);
    EXPECT_FALSE(player.Sees("Start"));
    player.SaveScreenshot("room_upgrading");
    Close();
    player.SaveScreenshot("room_overlay_upgrading");
    // The first "Close" left the popup and returned to the overlay. This one leaves the room, so
    // the camera gives up its focus.
    Close();
    EXPECT_FALSE(HomeCamera().IsFocused());
    player.SaveScreenshot("room_timer");

    // Skips more than the 38 seconds that were left at most.
    Skip(40);
    AwaitText("Tap here to finish upgrading your Living Room to level 2");
    player.SaveScreenshot("room_ready");
    player.input.Tap(player.Find("Complete"));
    AwaitText("X10");
    player.SaveScreenshot("room_burst");
    EXPECT_TRUE(player.Sees("Lv 2"));
    EXPECT_FALSE(player.Sees("Complete"));
    Play(2);

    // Without the items 101 to 104, the speed-up of the kitchen has to be paid with points.
    server.ChangePlayer(
        R"({"user_items": {"101": {"count": 0}, "102": {"count": 0}, "103": {"count": 0}, "104": {"count": 0}}})");
    StartUpgrading("Kitchen");
    Close();
    Close();
    Focus("Study");
    player.WaitFor("Renovate Study");
    player.Tap("Start");
    // The only builder is at work in the kitchen. "Go there" leads to that room's popup, and
    // closing it after the speed-up brings back the study's popup, where the start now succeeds.
    player.WaitFor("No Available Builder");
    player.SaveScreenshot("room_no_builder");
    player.Tap("Go there");
    player.WaitFor("Upgrade Kitchen");
    player.Tap("Speed Up");
    player.SaveScreenshot("room_speed_up");
    player.Tap("Yes");
    Await([] { return LevelOf(2) == 2; });
    EXPECT_LT(server.Saved("bank_account.points").As<int>(), 200);
    player.SaveScreenshot("room_sped_up");
    player.Tap("Close");
    player.WaitFor("Renovate Study");
    player.Tap("Start");
    Await([] { return CityStore::Instance().userConstructions.Contains(3); });
    EXPECT_FALSE(player.SeesView(upgradePopup));
    EXPECT_FALSE(HomeCamera().IsFocused());
}

TEST_F(RoomLaunch, ASecondBuilderIsHiredOnTheSpotAndGoesToWork) {
    StartNewGame({.livingRoom = 3});
    StartUpgrading("Kitchen");
    Close();
    Close();
    Focus("Study");
    player.WaitFor("Renovate Study");
    player.Tap("Start");
    player.WaitForView("Home/SecondConstructionPurchasePopup");
    player.WaitFor("Second Builder");
    player.Settle();
    player.SaveScreenshot("room_second_builder");
    player.Tap("Buy");
    player.WaitForView("Store/VipProductModal");
    player.Tap("Buy");
    // Waits for both conditions, since "Start" must be tapped in the popup beneath the shop and
    // not while the shop still covers it.
    Await([&] { return !player.SeesView("Store/VipProductModal") && player.CanTap("Start"); });
    player.Tap("Start");
    Await([] { return CityStore::Instance().userConstructions.Contains(3); });
    // Both constructions must be in the store at once, which shows that the second builder didn't
    // replace the first.
    EXPECT_TRUE(CityStore::Instance().userConstructions.Contains(2));
    Focus("Kitchen");
    player.Tap("Speed Up");
    player.WaitFor("Free");
}

TEST_F(RoomLaunch, ABuilderWhoHasFinishedGoesOnToTheNextRoomInsteadOfGettingCompany) {
    StartNewGame({.livingRoom = 3});
    StartUpgrading("Kitchen");
    Close();
    Close();
    Skip(600);
    Focus("Study");
    player.WaitFor("Tap “Complete” in the finished room.");
    player.SaveScreenshot("room_builder_ready");
    // No second builder is offered here, because the first one has finished and only waits for
    // "Complete". The tap leads to the kitchen instead, and the study is started after that.
    player.Tap("Start");
    player.WaitFor("Upgrade Kitchen");
    player.Tap("Complete");
    Await([] { return LevelOf(2) == 2; });
    Close();
    player.WaitFor("Renovate Study");
    player.Tap("Start");
    Await([] { return CityStore::Instance().userConstructions.Contains(3); });
}

TEST_F(RoomLaunch, AfterAQuitEverythingIsAsItWasAndTimersHaveRunOn) {
    StartNewGame();
    StartUpgrading("Living Room");
    Quit();

    // Moves the clock while the app isn't running, so the upgrade has to be found finished at the
    // next launch.
    clock.Advance(TimeSpan::FromSeconds(600));
    Launch();
    AwaitGame();
    EXPECT_TRUE(player.Sees("1.6k"));
    EXPECT_TRUE(player.Sees("115")) << "the status of rooms, furniture and heroes";
    player.Tap("Complete");
    Await([&] { return player.Sees("Lv 2"); });
    // Lets the changes on the screen come to rest before the texts are recorded. The second launch
    // must show the same ones, in whatever order. Countdowns are left out because they depend on
    // the moment.
    Play(3);
    EXPECT_TRUE(player.Sees("135")) << "the level, and the bedroom that it opens";
    const std::vector<std::string> before = TextsWithoutCountdowns();
    Quit();

    Launch();
    AwaitGame();
    player.SaveScreenshot("room_after_a_quit");
    EXPECT_THAT(TextsWithoutCountdowns(), testing::UnorderedElementsAreArray(before));
}

TEST_F(RoomLaunch, ARenovationThatIsRefusedCanBeCompletedLater) {
    StartNewGame();
    // Keeps hold of this one node, so that the wait is about these coins and not about another
    // "Collect" that may be shown.
    const Handle<SceneNode> coins = &player.Find("Collect");
    player.Tap("Collect");
    Await([&] { return !coins->IsActiveInHierarchy(); });
    EXPECT_GE(server.Saved("resources.1.amount").As<float>(), 2060);

    Focus("Study");
    player.SaveScreenshot("room_renovation_locked");
    player.Tap("Go");
    player.WaitFor("Upgrade Living Room");
    // The study can't be renovated before the living room has level 2. The level is set on the
    // server, and the test waits until the client knows it.
    server.SetLivingRoom(2);
    Await([] { return LevelOf(1) == 2; });
    Close();
    Play(1);

    // Remembers what stands in the slot before the renovation. The model must differ once the room
    // is finished.
    const std::string crates = ModelIn("Study", "study_desk");
    Focus("Study");
    player.Tap("Start");
    Play(2);
    player.SaveScreenshot("room_renovating");
    Skip(10);

    server.Inject(completePath, Fault::Answer(400, R"({"exception": "The paint is still wet"})"));
    player.Tap("Complete");
    AwaitText("The paint is still wet");
    player.Tap("Okay");
    Play(2);
    // The refusal must leave the room at level 0 and "Complete" on offer.
    EXPECT_EQ(LevelOf(3), 0);

    player.Tap("Complete");
    Await([&] { return !player.Sees("Complete"); });
    // One call was refused and one succeeded. A third would mean that the client had repeated the
    // refused call by itself.
    EXPECT_EQ(CountRequests(completePath), 2);
    EXPECT_EQ(LevelOf(3), 1);
    EXPECT_NE(ModelIn("Study", "study_desk"), crates);
    Play(1.5);
    player.SaveScreenshot("room_renovated");
    Focus("Study");
    EXPECT_TRUE(player.SeesView(overlay));
}

TEST_F(RoomLaunch, AVisitEndsEvenWhileItBeginsWithARestartOrWithALinkToTheCity) {
    StartNewGame();
    VisitHazel();
    Await([&] { return player.SeesView("Hud/NeighbourHud"); });
    EXPECT_FALSE(SceneTransitionController::IsHomeSceneLoaded()) << "it is still being shown";
    // Leaves while the neighbour's home is still loading. The player must get back to the own
    // home, which "Collect" shows.
    player.input.PressKey(Key::Escape);
    Await([&] { return player.CanTap("Collect"); });

    VisitHazel();
    Await([&] { return player.CanTap("Leave"); });
    PelloryApplication::Restart();
    Play(1);
    AwaitGame();
    EXPECT_TRUE(player.CanTap("Collect"));

    VisitHazel();
    // Waits only until the scene is loaded, so that the link to the city comes early in the visit.
    Await(&SceneTransitionController::IsHomeSceneLoaded);
    RealmService::GoToRealmLocation(32, 32);
    Await([&] { return player.CanTap("Home"); });
    EXPECT_FALSE(player.Sees("Leave"));
    player.Tap("Home");
    Await([&] { return player.CanTap("Collect"); });
}

TEST_F(RoomLaunch, ALinkLeadsHomeFromAVisitAndToABedroomsOwnFloor) {
    StartNewGame();
    // Empties the bedroom on land 12 and takes it back to level 0, so that the second link below
    // must offer its renovation.
    server.ChangePlayer(
        R"({"user_heroes": {"2": {"post_id": null}}, "user_lands": {"12": {"building_level": 0, "row_version": 2}}})");
    Await([] { return LevelOf(12) == 0; });
    VisitHazel();
    Await([&] { return player.CanTap("Leave"); });
    // Follows the link in the middle of the visit. It has to end the visit before it can show the
    // player's own living room.
    ViewPresentorUtility::PresentView(UIHomeService::GetViewParamsForLandId(1));
    player.WaitFor("Upgrade Living Room");
    EXPECT_FALSE(player.Sees("Hazel's Home"));
    Close();
    player.PressBack();
    ViewPresentorUtility::PresentView(UIHomeService::GetViewParamsForLandId(12));
    player.WaitFor("Renovate Green Bedroom");
}

TEST_F(RoomLaunch, ANeighbourIsVisitedAndTheHomeIsFoundAsItWas) {
    StartNewGame();
    const std::string ownSeat = ModelIn("Living Room", "living_room_seat");
    VisitHazel();
    Await([&] { return player.CanTap("Leave"); });
    Play(1);
    player.SaveScreenshot("visit");
    EXPECT_TRUE(player.Sees("Hazel's Home"));
    EXPECT_NE(ModelIn("Living Room", "living_room_seat"), ownSeat);
    for (const char* own : {"Collect", "Lv 1", "Floor Up"})
        EXPECT_FALSE(player.Sees(own)) << own;

    Focus("Study");
    EXPECT_TRUE(HomeCamera().IsFocused());
    EXPECT_FALSE(player.SeesView(upgradePopup)) << "the player's own study awaits renovation";
    player.SaveScreenshot("visit_room");

    player.Tap("Leave");
    Await([&] { return player.CanTap("Collect"); });
    EXPECT_EQ(ModelIn("Living Room", "living_room_seat"), ownSeat);
    player.SaveScreenshot("visit_ended");
    player.Tap("Floor Up");
    AwaitText("2F");
    Play(0.5);
    // This is the top floor, so there is no way further up.
    EXPECT_FALSE(player.CanTap("Floor Up"));
    player.SaveScreenshot("room_bedrooms");
    player.Tap("Security");
    AwaitText("Razezes provide security");
    player.Tap("OK");

    // Goes down first, so that the link to the bedroom has to change the floor by itself.
    player.Tap("Floor Down");
    // Describes the condition that hero 1 lives on land 11. Since it is treated as unmet,
    // following it leads to that bedroom.
    const auto rule = New<BasicPrerequisite>();
    rule->type = PrerequisiteType::EQUAL;
    rule->prerequisiteId = 1;
    rule->operand = 11;
    ViewPresentorUtility::PresentView(
        BasicPrerequisiteExtension::GetPrerequisiteNotMetActionParams(*rule, "hero_post"));
    player.WaitForView("Home/RazezeRoomOverlay");
    player.SaveScreenshot("room_bedroom_overlay");
    // Opens and closes the list twice, to show that a tap outside leaves it usable.
    for (int time = 0; time < 2; ++time) {
        player.Tap("Move");
        AwaitText("Move Out");
        player.Tap("Outside");
        Play(0.5);
        EXPECT_FALSE(player.Sees("Move Out"));
    }

    // The same condition for hero 4, who is Wren, has to lead to her moving in instead.
    rule->prerequisiteId = 4;
    ViewPresentorUtility::PresentView(
        BasicPrerequisiteExtension::GetPrerequisiteNotMetActionParams(*rule, "hero_post"));
    player.WaitFor("Wren Moves In");
}

TEST_F(RoomLaunch, WhoeverMovedInIsShownAlthoughTheAnswerWasLost) {
    StartNewGame({.livingRoom = 3});
    player.Tap("Bedrooms");
    Play(2);
    Focus("Rose Bedroom");
    player.Tap("Mabel");
    // The server carries out the move, but its answer is lost on the way. After the error is
    // dismissed, the bedroom's overlay must show the hero as moved in.
    server.Inject("game/hero/assign_hero", LocalServer::Fault::DropInBody());
    player.Tap("Move in");
    player.WaitFor("Okay");
    player.Tap("Okay");
    player.WaitForView("Home/RazezeRoomOverlay");
    log.TakeErrors();
}

TEST_F(RoomLaunch, WhoeverGoesOutWhileSomebodyMovesInFindsTheWayHome) {
    StartNewGame({.livingRoom = 3});
    player.Tap("Bedrooms");
    Play(2);
    Focus("Rose Bedroom");
    player.Tap("Mabel");
    server.Inject("game/hero/assign_hero", Fault::Delay());
    player.Tap("Move in");
    // Leaves for the city while the answer is held back. It is released only then, so it arrives
    // when the home is being left or is already gone.
    player.input.Tap(player.Find("City"));
    server.ReleaseDelayed();
    Play(5);
    player.Tap("Home");
}

} // namespace
} // namespace Pellory
