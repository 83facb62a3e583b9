/*
 * Checks how a player gets about the city by coordinates, pointers, pins and the minimap. The
 * tests tap buttons or tiles, wait with `AwaitRest`, and compare the camera's center with the tile
 * where it should be. The wait matters twice, since both the center and the screen point of a tile
 * change while the camera moves. Some changes are made directly on the server, and the tests then
 * wait until the client has them.
 */
#include "engine/camera/camera.h"
#include "game/groups/model/group_store.h"
#include "game/groups/records/pellory_group_member.h"
#include "game/realm/model/realm_store.h"
#include "game/realm/model/realm_utility.h"
#include "game/realm/scene/realm_camera_controller.h"
#include "game/realm/scene/realm_scene_controller.h"
#include "tests/launch/city_fixture.h"
#include "ui/views/view_manager.h"

namespace Pellory {
namespace {

class CityMapLaunch : public CityLaunchTest {
protected:
    // Dereferences the current scene without a check, as do the helpers that build on it. Call
    // them only while the city is open.
    static RealmSceneController& City() { return *RealmSceneController::Current(); }
    static RealmCameraController& Eye() { return City().GetCameraController(); }
    static RealmCoordinate Center() { return Eye().CurrentCenter(); }
    static RealmCoordinate HomeTile() { return RealmStore::Instance().UserCitySite()->Coordinate(); }
    static bool IsOnMinimap() { return City().DisplayMode() == RealmDisplayMode::MINIMAP; }
    // The point is valid for the camera's present position and zoom, so compute it right before
    // the tap. It works in the city and on the minimap alike, as both use this camera.
    static Vector2 OnScreen(RealmCoordinate tile) {
        return Eye().cameraComponent->WorldToScreenPoint(RealmUtility::GetTileCenterPosition(tile)).XY();
    }

    // Asks for more than `AwaitCity` does: `IsStoppingWithin(0)` must hold, too, and the views
    // must have settled.
    void AwaitRest() {
        Await([] {
            const Handle<RealmSceneController> city = RealmSceneController::Current();
            return city && !city->isLoading && !city->GetCameraController().IsAnimating() &&
                   city->GetCameraController().IsStoppingWithin(0);
        });
        player.Settle();
    }
    // A view left open could cover the tile that is tapped next.
    void CloseAllViews() {
        ViewManager::Instance().DismissAllNavigableViews();
        AwaitRest();
    }
    void GoTo(const char* x, const char* y) {
        player.Tap("Find a Place");
        player.Type("X", x);
        player.Type("Y", y);
        player.Tap("Go");
        AwaitRest();
    }
};

TEST_F(CityMapLaunch, APlayerFindsTheirWayAboutTheCityAndKeepsPins) {
    StartNewGame({.livingRoom = 2, .crew = 1});
    player.Tap("City");
    AwaitRest();
    GoTo("50", "45");
    EXPECT_EQ(Center(), RealmCoordinate(50, 45));
    Play(0.5);
    player.SaveScreenshot("city_pointers");
    const Vector2 pointer = InputDriver::PointOf(JourneyDriver::Find("Pointer"));
    // Dragging to the right pulls the city along, so the center moves to a smaller x than the 50
    // where it was.
    player.input.Drag(pointer, pointer + Vector2{200, 0});
    AwaitRest();
    EXPECT_LT(Center().x, 50) << "a drag that begins on a pointer moves the camera, too";
    // A plain tap on a pointer, unlike the drag, brings the camera home.
    player.Tap("Pointer");
    AwaitRest();
    EXPECT_EQ(Center(), HomeTile());
    CloseAllViews();

    const RealmCoordinate arcade{29, 32};
    GoTo("29", "32");
    player.input.Tap(OnScreen(arcade));
    player.WaitFor("Pin");
    player.SaveScreenshot("place");
    player.Tap("Pin");
    // The name contains markup and an emoji. The list of pins is later searched for the same text,
    // with the markup still in it.
    player.Type("Pin Name", "<b>Games</b> 🕹️");
    player.SaveScreenshot("pin_new");
    player.Tap("Save Pin");
    player.WaitFor("Unpin");
    CloseAllViews();

    // Types a y of 999 and then compares x alone, so the test leaves open in which row the camera
    // ends.
    GoTo("10", "999");
    EXPECT_EQ(Center().x, 10);
    // The list is already open when the server renames the pin below, so the open view itself has
    // to take up the change.
    player.Tap("Find a Place");
    EXPECT_TRUE(player.Sees("<b>Games</b> 🕹️"));
    // The player renames the pin on another device.
    server.Perform(1, "game/world/rename_bookmark",
                   {{"bookmark_id", 1}, {"name", "Donaudampfschifffahrtsgesellschaft 🕹️"}});
    player.WaitFor("Donaudampfschifffahrtsgesellschaft 🕹️");
    player.SaveScreenshot("pins");
    // There is one pin at this point, and so one Visit to tap. The new name must not have changed
    // the place.
    player.Tap("Visit");
    AwaitRest();
    EXPECT_EQ(Center(), arcade);

    // Adds 19 pins in row 1, at x from 2 to 20. Together with the arcade's pin that makes 20, the
    // limit that the next attempt runs into.
    for (int id = 2; id <= 20; ++id)
        server.Perform(1, "game/world/create_bookmark", {{"x", id}, {"y", 1}, {"name", "Beach"}, {"bookmark_type", 0}});
    Await([] { return RealmStore::Instance().bookmarks.Count() == 20; });
    // This tile is away from row 1 and from the arcade, so it has no pin yet and offers one.
    GoTo("35", "35");
    player.input.Tap(OnScreen({35, 35}));
    player.WaitFor("Pin");
    player.Tap("Pin");
    player.WaitFor("You've Used All Your Pins");
    player.SaveScreenshot("pins_full");
    player.Tap("See My Pins");
    player.WaitFor("20 / 20");
    player.TapInCell("Donaudampfschifffahrtsgesellschaft 🕹️", "Remove Pin");
    player.WaitFor("19 / 20");
    player.SaveScreenshot("pin_removed");
}

TEST_F(CityMapLaunch, TheMinimapShowsTheWholeCity) {
    StartNewGame({.livingRoom = 2, .crew = 1});
    player.Tap("City");
    AwaitRest();
    const RealmCoordinate beach{40, 32};
    server.Perform(1, "game/world/create_bookmark",
                   {{"x", beach.x}, {"y", beach.y}, {"name", "Beach"}, {"bookmark_type", 0}});
    server.Perform(1, "game/world/send_user_reusable_march",
                   MarchTo(*FindSite(SiteType::RESOURCE_NODE), Intent::GATHERING));
    // Both changes were made on the server, so the client must have heard of them before the
    // minimap is checked for the march.
    Await([] { return !RealmStore::Instance().bookmarks.IsEmpty() && !IsEverybodyHome(); });
    player.Tap("Minimap");
    AwaitRest();
    Play(3);
    EXPECT_TRUE(IsOnMinimap());
    EXPECT_TRUE(player.CanTap("March Marker"));
    player.SaveScreenshot("minimap");

    // A tap on a tile without a crew member's home leaves the minimap and centers the city on that
    // tile.
    player.input.Tap(OnScreen(beach));
    AwaitRest();
    EXPECT_FALSE(IsOnMinimap());
    EXPECT_EQ(Center(), beach);
    player.Tap("Minimap");
    AwaitRest();

    const auto& members = GroupStore::Instance().groupMemberInfo.Val()->members;
    // Takes the home of user 900001 from the client's own data instead of a fixed tile. The member
    // must be in the list and have a coordinate, because both results are dereferenced.
    const auto hazel = std::ranges::find(members, 900001, &PelloryGroupMember::userId);
    const RealmCoordinate hazelsHome = *PelloryGroupMemberExtension::GetRealmCoordinate(**hazel);
    // Here the tap is expected to bring up a profile. The way into the city is then the button in
    // that profile.
    player.input.Tap(OnScreen(hazelsHome));
    player.WaitForView("Hud/ProfileMiniPopup");
    AwaitText("Soup at six.");
    player.SaveScreenshot("minimap_crewmate");
    player.Tap("Show in City");
    AwaitRest();
    EXPECT_FALSE(IsOnMinimap());
    EXPECT_EQ(Center(), hazelsHome);
    player.SaveScreenshot("city_crewmate");
    player.Tap("Minimap");
    AwaitRest();

    player.Tap("Arcades");
    Play(1);
    player.SaveScreenshot("minimap_arcades");
    player.Tap("Names");
    player.Tap("Crew");
    for (int notch = 0; notch < 6; ++notch)
        player.input.Scroll({600, 900}, 1);
    AwaitRest();
    player.SaveScreenshot("minimap_zoom");
    // After the zoom it isn't known beforehand which tiles are visible, so the test picks a screen
    // point and asks which tile is there. It taps the tile's center and not the point itself,
    // which might lie near an edge.
    const RealmCoordinate tile = Eye().ScreenToRealmCoordinate({200, 500});
    player.input.Tap(OnScreen(tile));
    AwaitRest();
    EXPECT_FALSE(IsOnMinimap());
    EXPECT_EQ(Center(), tile);
    player.SaveScreenshot("minimap_left");
}

} // namespace
} // namespace Pellory
