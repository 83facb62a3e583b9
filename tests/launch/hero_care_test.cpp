/*
 * Checks how heroes recover their health and how they move between bedrooms. The tests tap through
 * the client's views, use server changes for states that would be slow to reach by play, and read
 * HeroStore and HeroStoreUtils to learn what the client believes. A hero's room is their postId,
 * which is empty while they have none. Results arrive some time after a tap, so they are awaited
 * before the next step builds on them.
 */
#include "engine/camera/camera.h"
#include "game/heroes/model/hero_store.h"
#include "game/heroes/model/hero_store_utils.h"
#include "game/home/scene/home_scene_layer_manager.h"
#include "game/home/scene/home_scene_references.h"
#include "tests/launch/room_fixture.h"

namespace Pellory {
namespace {

class HeroCareLaunch : public RoomLaunchTest {
protected:
    static constexpr int mabel = 1;
    static constexpr int otto = 2;
    static constexpr int juniper = 3;

    static int HealthOf(int heroType) { return HeroStore::Instance().userHeroes.At(heroType)->health; }

    /// Taps a bedroom. The player must be on the floor with the bedrooms.
    void FocusBedroom(std::string_view name) {
        const SceneNode& floors = HomeSceneLayerManager::Instance().Node();
        // Takes the last child of the layers as the floor with the bedrooms. If a layer were added
        // after it, the search would look in the wrong place.
        const Handle<SceneNode> room = floors.Child(floors.ChildCount() - 1).Find(name);
        const Camera& camera = *HomeSceneReferences::Instance().homeCamera->cameraComponent;
        player.input.Tap(camera.WorldToScreenPoint(room->Position()).XY());
        Play(1);
    }
};

TEST_F(HeroCareLaunch, AHurtHeroRestsAndIsHurried) {
    StartNewGame();
    player.Tap("Timers");
    // Only the height comes from the text. The tap itself lands at x 660, further along the same
    // row.
    player.input.Tap({660, InputDriver::PointOf(player.Find("Destress")).y});
    player.WaitFor("Destress");
    EXPECT_TRUE(player.Sees("Otto"));
    player.SaveScreenshot("hero_care_hurt");
    player.Tap("Destress");
    Await([&] { return player.Sees("Speed Up"); });
    player.SaveScreenshot("hero_care_resting");
    Skip(120);
    AwaitText("Feeling great!");
    // Keeps the health that a full rest gives, as the measure for the hurried rest below.
    const int healthy = HealthOf(otto);
    EXPECT_GT(healthy, 80);

    // Hurts Otto again and gives the conservatory's land a building, so the second rest can start
    // from that room instead of from the timers.
    server.ChangePlayer(R"({"user_heroes": {"2": {"health": 20}}, "user_lands": {"4": {"building_level": 1}}})");
    player.PressBack();
    player.PressBack();
    Focus("Conservatory");
    player.SaveScreenshot("hero_care_room");
    player.Tap("Destress");
    player.WaitFor("Otto");
    player.Tap("Destress");
    player.WaitFor("Speed Up");
    player.Tap("Speed Up");
    player.SaveScreenshot("hero_care_hurrying");
    player.TapInCell("1 Minute Speedup", "Use");
    AwaitText("Feeling great!");
    // Hurrying may shorten the rest but not weaken it: the health must equal that of the rest that
    // ran its course.
    EXPECT_EQ(HealthOf(otto), healthy);
    player.SaveScreenshot("hero_care_healthy");
}

TEST_F(HeroCareLaunch, HeroesMoveOutInAndToAnotherRoom) {
    StartNewGame();
    player.Tap("Menu");
    player.Tap("Razezes");
    player.Tap("Juniper");
    player.WaitFor("Choose a Bedroom");
    player.Tap("Choose a Bedroom");
    AwaitText("2F");
    Play(1);

    // The id is read while Mabel still lives there, because her postId is empty once she has moved
    // out. The room is then followed by this id through nobody, Juniper and Otto.
    const int room = *HeroStore::Instance().userHeroes.At(mabel)->postId;
    FocusBedroom("Blue Bedroom");
    player.WaitForView("Home/RazezeRoomOverlay");
    player.Tap("Power");
    player.WaitFor("With all bonuses");
    player.PressBack();
    player.Tap("Details");
    player.WaitFor("Destress");
    player.PressBack();
    player.WaitForView("Home/RazezeRoomOverlay");
    player.Tap("Move");
    player.WaitFor("Move Out");
    player.SaveScreenshot("hero_move_menu");
    player.Tap("Move Out");
    player.WaitFor("OK");
    player.SaveScreenshot("hero_move_out");
    player.Tap("OK");
    Await([&] { return !HeroStoreUtils::GetHeroTypeInPost(room); });
    Play(2);

    // The same tap now opens the choice of heroes and not the room's overlay, because the room is
    // empty.
    FocusBedroom("Blue Bedroom");
    player.WaitForView("Heroes/HeroSelectionDialog");
    player.Tap("Juniper");
    player.WaitFor("Move in");
    player.SaveScreenshot("hero_move_in");
    player.Tap("Move in");
    Await([&] { return HeroStoreUtils::GetHeroTypeInPost(room) == juniper; });
    player.WaitForView("Home/RazezeRoomOverlay");
    player.Tap("Move");
    player.WaitFor("Another Room");
    player.Tap("Another Room");
    player.WaitFor("Otto's Room");
    player.SaveScreenshot("hero_swap_rooms");
    player.Tap("Otto's Room");
    // Otto had a room of his own, so his arrival here shows that choosing an occupied room moves
    // its resident, too.
    Await([&] { return HeroStoreUtils::GetHeroTypeInPost(room) == otto; });
    Play(2);
    player.SaveScreenshot("hero_swapped_rooms");
}

TEST_F(HeroCareLaunch, WhoeverIsHiredForARoomMovesIntoThatRoom) {
    StartNewGame();
    player.Tap("Floor Up");
    AwaitText("2F");
    Play(1);
    // Reads the store at each call, so the waits below see changes as they arrive.
    const auto roomOf = [](int hero) { return HeroStore::Instance().userHeroes.At(hero)->postId; };
    // Remembers the room before the server empties it, for the comparison with Juniper's at the
    // end.
    const int room = *roomOf(otto);
    server.ChangePlayer(R"({"user_heroes": {"1": {"post_id": null}, "2": {"post_id": null}}})");
    // The client must know that the room is empty before it is tapped, or the tap would open the
    // resident's overlay.
    Await([&] { return !roomOf(mabel) && !roomOf(otto); });
    FocusBedroom("Green Bedroom");
    player.WaitForView("Heroes/HeroSelectionDialog");
    player.Tap("Juniper");
    player.WaitFor("Meet Juniper!");
    player.PressBack();
    // The first tap hired Juniper, and this second one picks her for the room that was tapped
    // before.
    player.Tap("Juniper");
    player.WaitFor("Move in");
    player.Tap("Move in");
    Await([&] { return roomOf(juniper) == room; });
    player.WaitForView("Home/RazezeRoomOverlay");
    EXPECT_FALSE(player.SeesView("Heroes/HeroSelectionDialog"));
    player.SaveScreenshot("hero_hired_for_room");
}

} // namespace
} // namespace Pellory
