/*
 * Plays through the home as a player would: dragging, zooming, changing floors, and focusing rooms
 * and furniture. It is one long test in which every step starts from the floor and the focus that
 * the step before has left, so steps can't be moved or dropped freely. Screen points are worked
 * out from the camera at the moment of the call, so they have to be asked for again after each
 * movement.
 */
#include "engine/camera/camera.h"
#include "game/home/scene/home_scene_layer_manager.h"
#include "game/home/scene/home_scene_references.h"
#include "game/home/ui/ui_home_service.h"
#include "tests/launch/launch_fixture.h"

namespace Pellory {
namespace {

class HomeLaunch : public LaunchTest {
protected:
    static InteriorCameraController& HomeCamera() { return *HomeSceneReferences::Instance().homeCamera; }
    static int Floor() { return HomeSceneLayerManager::Instance().CurrentLayer(); }

    // The room must be on the current floor, because only that floor is searched: the room layer
    // for floor 0, and the last child of the layers for the bedrooms. A path such as
    // "Kitchen/Slots/kitchen_stove" reaches a piece inside a room.
    static Vector2 PointOf(const std::string& room) {
        const SceneNode& floors = HomeSceneLayerManager::Instance().Node();
        const Handle<SceneNode> node = Floor() == 0
                                           ? SceneManager::FindComponent<RoomLayerController>()->Node().Find(room)
                                           : floors.Child(floors.ChildCount() - 1).Find(room);
        return HomeCamera().cameraComponent->WorldToScreenPoint(node->Position()).XY();
    }

    /// Drags the home. The finger starts between the rooms, where it can't hit a button.
    void Drag(Vector2 by) {
        // Starting low for an upward drag and high for the others keeps the finger on the screen:
        // 400 + 400 ends at 800, and 900 - 600 at 300.
        const Vector2 from{375, by.y > 0 ? 400.0f : 900.0f};
        player.input.Drag(from, from + by);
        Play(1);
    }
};

TEST_F(HomeLaunch, APlayerLooksAroundAndChangesFloor) {
    StartNewGame();
    Play(1);
    player.SaveScreenshot("home");
    const Vector2 start = PointOf("Kitchen");
    Drag({-200, 0});
    EXPECT_NEAR(PointOf("Kitchen").x, start.x, 1) << "the house comes back to its place";

    const float size = HomeCamera().cameraComponent->OrthographicSize();
    player.input.Scroll({375, 400}, -10);
    Play(0.3);
    EXPECT_NEAR(HomeCamera().cameraComponent->OrthographicSize(), size * 1.5f, 0.02);
    player.SaveScreenshot("home_from_afar");
    // Spreading the fingers from 200 to 300 enlarges the view 1.5 times, which undoes the scroll:
    // size * 1.5 * 200 / 300 is the size at the start. The tolerance is wider than for the scroll.
    player.input.Pinch({375, 400}, 200, 300);
    Play(0.3);
    EXPECT_NEAR(HomeCamera().cameraComponent->OrthographicSize(), size, 0.2);

    Drag({0, 400});
    EXPECT_EQ(Floor(), 0) << "there is no cellar";
    Drag({0, -600});
    // Stops the test here if the floor hasn't changed, since the steps below look for bedrooms.
    ASSERT_EQ(Floor(), 1);
    EXPECT_TRUE(player.Sees("2F"));
    player.SaveScreenshot("home_bedrooms");

    player.input.Tap(PointOf("Blue Bedroom"));
    player.WaitForView("Home/RazezeRoomOverlay");
    player.SaveScreenshot("home_bedroom_focused");
    player.PressBack();
    Play(0.5);
    EXPECT_FALSE(HomeCamera().IsFocused());

    player.input.Tap(PointOf("Rose Bedroom"));
    AwaitText("to unlock more razeze rooms!");
    EXPECT_TRUE(player.Sees("Close"));
    // The way to unlock the bedroom is an upgrade downstairs, so this must change the floor as
    // well as centre the living room at x 375.
    player.Tap("Go");
    player.WaitForView("Home/RoomUpgradePopup");
    EXPECT_EQ(Floor(), 0);
    EXPECT_NEAR(PointOf("Living Room").x, 375, 1);
    player.PressBack();
    Play(0.5);
    EXPECT_FALSE(HomeCamera().IsFocused());

    player.input.Tap(PointOf("Kitchen"));
    player.WaitForView("Home/MainRoomOverlay");
    player.SaveScreenshot("home_room_focused");

    player.input.Tap(PointOf("Kitchen/Slots/kitchen_stove") + Vector2{0, 80});
    Play(1);
    EXPECT_FALSE(player.SeesView("Home/MainRoomOverlay")) << "the stove has the camera";
    // The first step back returns the camera from the stove to the kitchen, and the second leaves
    // the kitchen.
    player.PressBack();
    player.WaitForView("Home/MainRoomOverlay");
    player.PressBack();
    player.Tap("Floor Up");
    Await([] { return Floor() == 1; });

    // Asks for two changes of floor and a room at once, without letting time pass. The room on
    // floor 0 has to win over the move upstairs.
    HomeSceneLayerManager::Instance().GoDownOneLayer();
    HomeSceneLayerManager::Instance().GoUpOneLayer();
    UIHomeService::PresentRoomUpgrade(1);
    player.WaitForView("Home/RoomUpgradePopup");
    Play(1);
    EXPECT_EQ(Floor(), 0) << "the change of floor gave way";

    player.PressBack();
    player.Tap("Floor Up");
    // Adds two bedrooms and puts hero 3 in one of them, land 15. Land 14 stays empty, so it is
    // merely free until Otto loses his room below.
    server.ChangePlayer(R"({"user_heroes": {"3": {"active": true, "post_id": 15}}, "user_lands": {
        "14": {"land_id": 14, "state": 601, "building_id": 14, "building_level": 1},
        "15": {"land_id": 15, "state": 601, "building_id": 14, "building_level": 1}}})");
    player.WaitFor("Free");
    EXPECT_FALSE(player.Sees("Move In")) << "nobody waits for a room";
    server.ChangePlayer(R"({"user_heroes": {"2": {"post_id": null}}})");
    player.WaitFor("Move In");

    // Begins the drag on a name, because this must move the camera, too.
    const Vector2 name = InputDriver::PointOf(JourneyDriver::Find("Resident"));
    player.input.Drag(name, name + Vector2{0, 500});
    Await([] { return Floor() == 0; });
}

} // namespace
} // namespace Pellory
