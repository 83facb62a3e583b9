/*
 * Follows one hero through a building with several floors: sent from the city, waiting in the
 * lobby, moved to a job upstairs and called home. Each step is a tap, followed by a wait on the
 * march in RealmService or on the figure that the interior shows for it. A neighbour's fight, a
 * pause and a lost connection come in between and must not disturb what is shown. The helpers for
 * the interior need GoInside first, those for the map need AwaitCity.
 */
#include "engine/camera/camera.h"
#include "engine/frame/frame_loop.h"
#include "engine/scene/scene_manager.h"
#include "game/boot/pellory_application.h"
#include "game/common/scenes/scene_transition_controller.h"
#include "game/core/stores/connectivity_store.h"
#include "game/home/scene/interior_camera_controller.h"
#include "game/realm/model/realm_service.h"
#include "game/realm/model/realm_utility.h"
#include "game/realm/scene/actors/realm_site_visitor.h"
#include "game/realm/scene/interior/multi_site_interior_agent_manager.h"
#include "game/realm/scene/interior/multi_site_interior_controller.h"
#include "game/realm/scene/realm_camera_controller.h"
#include "game/realm/scene/realm_scene_controller.h"
#include "tests/launch/launch_fixture.h"

namespace Pellory {
namespace {

constexpr int hazel = 900001;
// The sites of all floors share this coordinate and differ in their z, which is 0 in the lobby.
constexpr RealmCoordinate arcade{29, 32};

class BuildingLaunch : public LaunchTest {
protected:
    using Scenes = SceneTransitionController;

    // Returns null if no hero is out. The test has at most one march of its own at a time, so the
    // first is the right one.
    static Ref<March> MyMarch() {
        const std::vector<Ref<March>> marches = RealmService::GetMyMarches();
        return marches.empty() ? nullptr : marches.front();
    }
    // The destination alone isn't enough, because a hero on the way there has it, too.
    static bool WaitsOn(int z) {
        const Ref<March> march = MyMarch();
        return march && march->IsStationing() && march->destinationZ == z;
    }
    // Dereferences the active controller, so it may be used only while an interior is open.
    static MultiSiteInteriorController& Interior() { return *Scenes::GetActiveMultiSiteInteriorController(); }
    // The march can be known before its figure stands in the interior. Without a march there is no
    // key to ask for, so this is checked first.
    static bool IsSeenInside() {
        return MyMarch() && Interior().GetAgentManager().GetWorldPositionOfMarch(MyMarch()->Key());
    }

    /// Returns the point on the screen at which a tap hits a person. `feet` is the position of the person in the scene.
    static Vector2 OnScreen(Vector3 feet) {
        // Aims one unit above the feet, at the body instead of the floor.
        return Interior().GetInteriorCamera().cameraComponent->WorldToScreenPoint(feet + Vector3::Up()).XY();
    }

    void AwaitCity() {
        Await([] {
            // The city may not exist yet, so it is checked before its members are read. The camera
            // must stand still, because taps on the map are computed from its view.
            const Handle<RealmSceneController> city = RealmSceneController::Current();
            return Scenes::IsRealmSceneRunning() && city && !city->isLoading &&
                   !city->GetCameraController().IsAnimating();
        });
        Play(1);
    }

    /// Taps the building, and waits for the view that describes it.
    void Preview() {
        // Aims at the middle of the tile: {29, 32} gives 29.5 and 32.5 tiles. The y of the map is
        // the z of the scene.
        const Vector3 place{(arcade.x + 0.5f) * RealmUtility::TILE_SIZE, 0,
                            (arcade.y + 0.5f) * RealmUtility::TILE_SIZE};
        player.input.Tap(Camera::Main()->WorldToScreenPoint(place).XY());
        player.WaitForView("Realm/BuildingPreview");
    }

    void GoInside() {
        player.Tap("Go Inside");
        Await([] { return Scenes::IsMultiSiteRunning(arcade); });
        Play(1.5);
    }
};

TEST_F(BuildingLaunch, AHeroWaitsInTheLobbyMovesUpstairsAndIsCalledHome) {
    StartNewGame({.livingRoom = 2});
    player.Tap("City");
    AwaitCity();
    Preview();
    player.SaveScreenshot("building_preview");
    player.Tap("Send a Razeze");
    player.WaitForView("Realm/MarchSelectionDialog");
    player.Tap("Send");
    // The march appears after the server's answer, not with the tap.
    Await([] { return MyMarch() != nullptr; });
    player.Settle();
    player.SaveScreenshot("building_march_sent");

    // Taps the building, so that the camera doesn't follow the hero inside. This must happen before the hero arrives: a
    // hero who has just arrived stands in front of the building for a moment, and the tap could hit the hero instead.
    Preview();
    player.PressBack();
    Await([] { return WaitsOn(0); });
    Play(1.5);
    // The component alone proves nothing. Somebody is visible once its node has a child.
    EXPECT_TRUE(std::ranges::any_of(SceneManager::FindComponents<RealmSiteVisitor>(), [](const auto& visitor) {
        return visitor->Node().ChildCount() > 0;
    })) << "whoever has come is seen before the building";
    player.SaveScreenshot("building_visitor");

    Preview();
    EXPECT_FALSE(player.CanTap("Send a Razeze"));
    GoInside();
    // The figure and the state of the march arrive separately, and the next steps need both.
    Await([] { return IsSeenInside() && WaitsOn(0); });
    // Begins the drag on a sign, because this must move the camera, too.
    const Vector2 sign = InputDriver::PointOf(JourneyDriver::Find("Sign 1"));
    player.input.Drag(sign, sign - Vector2{0, 500});
    // The drag moves the hero out of view, which brings up the pointer. A tap on it moves the
    // camera back, and the pointer goes.
    Await([&] { return player.CanTap("Hero Pointer"); });
    const auto heightOf = [](const char* name) { return InputDriver::PointOf(JourneyDriver::Find(name)).y; };
    EXPECT_LT(heightOf("Hero Pointer") - heightOf("Visitors"), 200) << "it doesn't avoid the city's hidden buttons";
    player.SaveScreenshot("building_pointer");
    player.Tap("Hero Pointer");
    Await([&] { return !player.CanTap("Hero Pointer"); });
    Play(1);

    // The rival is on floor 1, between the hero's lobby and the job on floor 2.
    const Ref<Site> rival = RealmService::GetSiteAt(arcade.x, arcade.y, 1);
    server.Perform(hazel, "game/world/send_user_reusable_march",
                   {{"target_type", rival->objectType},
                    {"target_id", rival->objectId},
                    {"target_x", rival->x},
                    {"target_y", rival->y},
                    {"target_z", rival->z},
                    {"intent", Intent::SOLO_PVE},
                    {"heroes", "[1]"}});
    Await([&] { return player.Sees("Hazel"); });
    Play(1.2);
    player.SaveScreenshot("building_neighbour_walks_in");
    Await([&] { return player.Sees("In drama"); });
    Play(1);
    player.SaveScreenshot("building_drama");

    MultiSiteInteriorAgentManager& people = Interior().GetAgentManager();
    // Taps the rival now, because the rival disappears as soon as Hazel has won.
    player.input.Tap(OnScreen(people.GetPrimaryPosition(rival->z, nullptr)));
    player.WaitForView("Realm/PvePreview");
    player.PressBack();
    // The next tap goes to a point and not to a named button, so it would hit a view that is still
    // closing.
    player.Settle();
    player.input.Tap(OnScreen(*people.GetWorldPositionOfMarch(MyMarch()->Key())));
    player.WaitForView("Realm/PlayerMarchPreview");
    player.PressBack();
    player.Settle();
    player.Tap("All Visitors");
    player.WaitForView("Realm/VisitorListDialog");
    EXPECT_TRUE(player.SeesInCell("Hazel", "Meet"));
    player.PressBack();
    player.Settle();

    player.Tap("Sign 0");
    player.WaitForView("Realm/LobbyPreview");
    player.SaveScreenshot("building_lobby");
    player.PressBack();
    player.Settle();

    // Sends the hero to a job two floors up.
    player.Tap("Sign 2");
    player.WaitForView("Realm/ResourceNodePreview");
    player.SaveScreenshot("building_job");
    player.Tap("Go");
    player.WaitForView("Realm/MarchSelectionDialog");
    player.Tap("Send");
    // "Sign 2" belongs to z = 2. The wait ends when the hero has arrived there, not when they set
    // out.
    Await([] { return WaitsOn(2); });
    player.Settle();
    Play(1);
    player.SaveScreenshot("building_hero_upstairs");
    player.Tap("Job");
    player.WaitForView("Realm/ResourceNodePreview");
    player.PressBack();
    player.Settle();

    // Counts anew at each call, so that a floor lost in between is noticed.
    const auto countFloors = [] { return RealmService::GetSiteAt(arcade)->sitesByZCoordinate.Count(); };
    const int floors = countFloors();
    for (const bool isPause : {true, false}) {
        SCOPED_TRACE(isPause ? "pause" : "lost connection");
        if (isPause) {
            // Pauses and resumes with no frame in between, so the client sees both at once.
            FrameLoop::SetPaused(true);
            FrameLoop::SetPaused(false);
        } else {
            server.DropSockets();
            // The client must have noticed the loss, or the frames below could pass before
            // anything happens.
            Await([] { return !ConnectivityStore::Instance().SubscriptionConnected(); });
        }
        // Checks after every frame, because a floor that is gone for a moment and then fetched
        // again would escape a single check at the end.
        for (int frame = 0; frame < 120; ++frame) {
            Play(frameSeconds);
            ASSERT_EQ(countFloors(), floors) << "it costs none of what is known";
        }
        EXPECT_TRUE(IsSeenInside());
    }
    // Takes out the errors that the cut connection may have logged.
    log.TakeErrors();

    player.Tap("Collecting");
    player.WaitForView("Realm/PlayerMarchPreview");
    player.Tap("Recall");
    // Holds as soon as the figure has left the interior, although the march home still goes on.
    Await([] { return !IsSeenInside(); });
    player.Settle();

    player.Tap("Step Outside");
    AwaitCity();
    EXPECT_FALSE(player.Sees("Sign 0"));
    player.SaveScreenshot("building_outside_again");

    // Waits until the hero is home. On the way out, they stand in front of the building, where the next tap could hit
    // them.
    Await([] { return !MyMarch(); });
    Preview();
    GoInside();
    // Restarts from inside the building, so that an interior left over from before would show up
    // in the last check.
    PelloryApplication::Restart();
    AwaitGame();
    EXPECT_FALSE(Scenes::GetActiveMultiSiteInteriorController());
}

} // namespace
} // namespace Pellory
