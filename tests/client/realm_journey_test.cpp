/*
 * Looks around the city by finger, minimap and buttons, and checks by the tile at the camera's
 * center that each way back ends at the player's own site. The helpers reach the camera through
 * the current scene controller, so they may be used only while the city is loaded; `EnterCity` and
 * `AwaitCity` see to that.
 */
#include "engine/camera/camera.h"
#include "game/common/scenes/scene_transition_controller.h"
#include "game/realm/model/realm_store.h"
#include "game/realm/scene/realm_camera_controller.h"
#include "game/realm/scene/realm_scene_controller.h"
#include "tests/journeys/launch_fixture.h"

namespace Pellory {
namespace {

class RealmJourney : public LaunchTest {
protected:
    static RealmSceneController& City() { return *RealmSceneController::Current(); }
    static RealmCameraController& CityCamera() { return City().GetCameraController(); }
    static RealmCoordinate Center() { return CityCamera().CurrentCenter(); }
    static RealmCoordinate HomeTile() { return RealmStore::Instance().UserCitySite()->Coordinate(); }

    void EnterCity() {
        player.Tap("City");
        AwaitCity();
    }
    void AwaitCity() {
        Await([] {
            const Handle<RealmSceneController> city = RealmSceneController::Current();
            // The handle is tested before it is used, because the controller may not exist yet
            // while the scene loads. `City()` has no such test, so it cannot stand in here.
            return SceneTransitionController::IsRealmSceneRunning() && city && !city->isLoading &&
                   !city->GetCameraController().IsAnimating();
        });
        Play(1);
    }

    /// Moves the city with a finger that is lifted at once.
    void Fling(Vector2 by) {
        // A fling by {0, -300} runs from {375, 700} to {375, 400}.
        player.input.Drag({375, 700}, Vector2{375, 700} + by);
        Await([] { return CityCamera().IsStoppingWithin(0); });
        Play(0.5);
    }
};

TEST_F(RealmJourney, APlayerLooksAroundTheCityAndComesBack) {
    StartNewGame({.livingRoom = 2});
    EnterCity();
    EXPECT_EQ(Center(), HomeTile());
    player.SaveScreenshot("city");

    Fling({0, -300});
    const RealmCoordinate seen = Center();
    EXPECT_GT(seen.y, HomeTile().y) << "the ground follows the finger";
    // Together these drag by {-1920, -2400}, enough to bring the center close to the city's edge.
    for (int fling = 0; fling < 6; ++fling)
        Fling({-320, -400});
    EXPECT_GT(Center().x, 55);
    player.SaveScreenshot("city_edge");

    player.Tap("My City");
    AwaitCity();
    EXPECT_EQ(Center(), HomeTile());

    player.Tap("Minimap");
    Await([] { return !CityCamera().IsAnimating(); });
    Play(1);
    player.SaveScreenshot("city_minimap");
    player.PressBack();
    AwaitCity();
    // Visiting the minimap must leave the center where it was.
    EXPECT_EQ(Center(), HomeTile());

    player.Tap("Home");
    AwaitGame();
    Play(1);
    // The controller is gone with its scene, so the camera helpers must wait until the city is
    // entered again.
    EXPECT_FALSE(RealmSceneController::Current());
    player.SaveScreenshot("home_after_city");
    EnterCity();
    EXPECT_EQ(Center(), HomeTile());
    player.SaveScreenshot("city_again");
}

} // namespace
} // namespace Pellory
