/*
 * Runs the shipped city scene against a simulated server: tests send records to the store, let
 * frames and seconds pass, and check which plots, marches and fights are shown and where the
 * camera ends up. SetUp builds the stage and sends a world with the player's home, but the scene
 * opens only when a test calls Enter. Actors follow the store as frames run, so a check often
 * needs RunFrames or RunSeconds before it. Calls to the server are taken and answered by hand,
 * which lets a test choose whether an answer is late, refused or overtaken by another action.
 */
#include "engine/frame/frame_loop.h"
#include "game/common/scenes/persistent_reference_singleton.h"
#include "game/common/scenes/scene_transition_controller.h"
#include "game/heroes/model/hero_extension.h"
#include "game/heroes/records/hero.h"
#include "game/realm/model/realm_service.h"
#include "game/realm/scene/actors/activity_actor.h"
#include "game/realm/scene/actors/march_actor.h"
#include "game/realm/scene/actors/realm_position_actor.h"
#include "game/realm/scene/map/realm_map_controller.h"
#include "game/realm/scene/realm_camera_controller.h"
#include "game/realm/scene/realm_scene_activity_manager.h"
#include "game/realm/scene/realm_scene_controller.h"
#include "runtime/files.h"
#include "runtime/json.h"
#include "tests/game/harness/writable.h"
#include "tests/game/realm/realm_fixture.h"
#include "tests/journeys/journey_fixture.h"
#include "ui/navigation/navigation_controller.h"
#include "ui/navigation/navigation_hint.h"

#include <gmock/gmock.h>

namespace Pellory {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

/// The shipped scene and map of the city. The player's home is on the tile (32, 32). Around it, there is a plot every
/// three tiles.
class RealmSceneTest : public WithInterface<RealmTest> {
protected:
    // The first number of a key is the object type and the second is the id. In these tests, types
    // from 100 are sites, types from 200 are marches and types from 300 are activities such as
    // fights.
    static constexpr RealmKey home{100, playerId};
    static constexpr RealmKey rival{101, 11};
    static constexpr RealmKey march{220, 21};
    static constexpr RealmKey fight{300, 31};

    // The scene is still closed when this returns. So a test can replace the world, send records
    // or damage map files before it calls Enter.
    void SetUp() override {
        WithInterface::SetUp();
        WriteData("views/stage.xml", R"(<Node>
            <Node><AddressableSceneManager/></Node><Node><SceneTransitionController/></Node><Node><RealmNavigator/></Node>
            <Node><Camera id="camera"/><PersistentReferenceSingleton uiCamera="@camera"/></Node>
            <Node><RealmMapController realmConfig="Realm/RealmConfig" minimapConfigMapping="Realm/MinimapConfigMapping"/></Node>
          </Node>)");
        Assets::Instantiate("Stage");
        RunFrames();
        Scenes().transitionController = nullptr;
        SendWorld({{"segment_size", 16}, {"meta", DictionaryRef{{"filename", "City"}}}});
        Send({Owned(playerId, home, {{"x", 32}, {"y", 32}})});
    }

    // Some tests have already left the scene when they end, so this leaves it only if it still
    // runs. It must happen before the base class tears down, because Leave still unloads scenes
    // and runs frames.
    void TearDown() override {
        if (SceneTransitionController::IsRealmSceneRunning())
            Leave();
        WithInterface::TearDown();
    }

    static AddressableSceneManager& Scenes() { return AddressableSceneManager::Instance(); }
    static RealmSceneController& City() { return *RealmSceneController::Current(); }
    static RealmCameraController& CityCamera() { return City().GetCameraController(); }

    // The given members are set last, so they win over the defaults. A test can call this again to
    // replace the world from SetUp, for example with another segment size.
    void SendWorld(const DictionaryRef& members) {
        const DictionaryRef world{{"world_id", 1}, {"width", 64}, {"height", 64}};
        for (const auto& [key, value] : members)
            world.Set(key, value);
        Receive(DictionaryRef{{"game_state", DictionaryRef{{"world", world}}}});
    }

    // Waits at most 300 frames for the scene to start and reports nothing if it doesn't. The extra
    // second lets the plots and the camera settle before the test looks at them.
    void Enter() {
        SceneTransitionController::Instance().TransitionToRealm();
        for (int frame = 0; frame < 300 && !SceneTransitionController::IsRealmSceneRunning(); ++frame)
            RunFrames();
        RunSeconds(1);
    }
    void Leave() {
        Scenes().UnloadActiveScenes({});
        RunFrames(10);
    }

    // Returns null both if no plot actor exists for the tile and if the actor has no sites. A
    // check for null therefore doesn't tell an empty plot from one that is out of view.
    static Ref<MultiSite> SitesShownAt(RealmCoordinate tile) {
        const Handle<RealmPositionActor> plot = City().instantiatedRealmPositionActors.Get(tile);
        return plot ? plot->GetMultiSite() : nullptr;
    }

    /// Returns a march that set out ten seconds ago, and won't arrive for another 990 seconds.
    static DictionaryRef WalkingMarch(RealmKey key, RealmCoordinate from, RealmCoordinate to,
                                      int ownerId = strangerId) {
        // The whole way takes 10 + 990 = 1000 seconds, so the speed is the distance divided by
        // 1000. The times and the speed must agree, so that the march is about one hundredth of
        // the way along when a test starts.
        const float distance = Vector2::Distance(from.GetQuadTreePosition(), to.GetQuadTreePosition());
        return MarchTo(rival, ownerId, key, "Rival,,,,,,101,,6,",
                       {{"source_x", from.x},
                        {"source_y", from.y},
                        {"destination_x", to.x},
                        {"destination_y", to.y},
                        {"departure_time", Now() - 10},
                        {"source_time", Now() - 10},
                        {"destination_time", Now() + 990},
                        {"arrival_time", Now() + 990},
                        {"speed", distance / 1000}});
    }
};

TEST_F(RealmSceneTest, PlotsShowWhatTheStoreHolds) {
    Enter();
    EXPECT_EQ(CityCamera().CurrentCenter(), (RealmCoordinate{32, 32}));
    ASSERT_TRUE(SitesShownAt({32, 32}));

    // The tile (35, 32) is one step of three tiles from the home, so there is a plot that can show
    // the site.
    Send({Record(rival, {{"x", 35}, {"y", 32}, {"level", 1}})});
    RunFrames(5);
    EXPECT_EQ(SitesShownAt({35, 32}), RealmService::GetSiteAt(35, 32));
    ASSERT_TRUE(SitesShownAt({35, 32}));
    // The deletion has version 2. The record that brings the rival back further down therefore has
    // version 3, because the store refuses a deleted site unless its version is newer.
    Send({Deletion(rival, 2)});
    RunFrames(5);
    EXPECT_FALSE(SitesShownAt({35, 32}));

    // When the camera jumps to another place, its sites are shown, although no record changes then.
    Send({Record(rival, {{"x", 20}, {"y", 20}, {"level", 1}, {"row_version", 3}})});
    // (20, 20) is a plot too, four steps of three tiles from the home on both axes. The site is in
    // the store, but the camera is still too far away to show it.
    EXPECT_FALSE(SitesShownAt({20, 20}));
    CityCamera().MoveCameraToTarget({20, 20}, /*animated=*/false);
    RunSeconds(1);
    EXPECT_TRUE(SitesShownAt({20, 20}));
    EXPECT_EQ(City().isLoading.Val(), false);
}

TEST_F(RealmSceneTest, MarchesAreShownWhereTheyCrossTheView) {
    Enter();
    // This march walks near the corner of the world, while the other one starts at the home under
    // the camera. Both are in the store, so the view alone decides which of them has an actor.
    constexpr RealmKey farAway{220, 22};
    Send({WalkingMarch(march, {32, 32}, {38, 32}), WalkingMarch(farAway, {2, 2}, {8, 2})});
    RunSeconds(0.5f);
    EXPECT_TRUE(City().GetMarchActor(march));
    EXPECT_FALSE(City().GetMarchActor(farAway));

    RealmService::FocusOnRealmObject(Store().marches.At(farAway));
    RunSeconds(1);
    EXPECT_TRUE(City().GetMarchActor(farAway)) << "the camera asked for it";
    EXPECT_FALSE(City().GetMarchActor(march)) << "and has left this one";
    // The camera follows the distant march since the first focus. This second focus has to end
    // that, or the march at the home would stay out of view.
    RealmService::FocusOnRealmObject(Store().marches.At(march));
    RunSeconds(1);
    EXPECT_TRUE(City().GetMarchActor(march)) << "it lets go of whom it follows";

    // The minimap shows no marches, so their actors are removed. On the way back, the actor must
    // be created again from the store, as no new record arrives.
    City().SetRealmDisplayMode(RealmDisplayMode::MINIMAP, /*animated=*/false);
    RunFrames();
    EXPECT_THAT(City().instantiatedMarches.Keys(), IsEmpty());
    City().SetRealmDisplayMode(RealmDisplayMode::DEFAULT, /*animated=*/false, /*interruptAnimation=*/true,
                               Vector3{325, 0, 325});
    RunSeconds(0.5f);
    EXPECT_TRUE(City().GetMarchActor(march));
    // No frame runs between the deletion and the check, so the actor must go as soon as the store
    // announces the change.
    Send({Deletion(march, 2)});
    EXPECT_FALSE(City().GetMarchActor(march));
}

TEST_F(RealmSceneTest, FightsStayWhileTheyAreInViewOrThePlayersOwn) {
    constexpr RealmKey ownFight{300, 32};
    // Both fights take place at the rival's site, so they differ only in their owner.
    const DictionaryRef place{
        {"x", 35}, {"y", 32}, {"site_object_type", rival.objectType}, {"site_object_id", rival.objectId}};
    Enter();
    Send({Record(rival, {{"x", 35}, {"y", 32}, {"level", 1}}), Owned(strangerId, fight, place),
          Owned(playerId, ownFight, place)});
    RunSeconds(0.5f);
    const RealmSceneActivityManager& activities = *RealmSceneActivityManager::Instance();
    EXPECT_TRUE(activities.GetActivityController(fight));
    EXPECT_TRUE(IRealmScene::current->ShowsActivity(ownFight));

    // At (10, 10), the site of both fights is out of view. The stranger's fight loses its
    // controller, and the player's own keeps it.
    CityCamera().MoveCameraToTarget({10, 10}, /*animated=*/false);
    RunSeconds(0.5f);
    EXPECT_FALSE(activities.GetActivityController(fight));
    EXPECT_TRUE(activities.GetActivityController(ownFight));
    // A fight is found through its site: the camera has to come back from (10, 10) to the site at
    // x = 35.
    RealmService::FocusOnRealmObject(Store().activities.At(ownFight));
    RunSeconds(1);
    EXPECT_NEAR(CityCamera().CurrentCenter().x, 35, 1);
    Send({Deletion(ownFight, 2)});
    EXPECT_FALSE(activities.GetActivityController(ownFight)) << "finished fights do not pile up";
}

TEST_F(RealmSceneTest, ComesBackAfterItWasLeft) {
    Enter();
    Send({WalkingMarch(march, {32, 32}, {38, 32})});
    // The scene is left half a second after this animated change begins. Leaving must reset the
    // display mode all the same, or the next visit would open with the minimap.
    City().SetRealmDisplayMode(RealmDisplayMode::MINIMAP, /*animated=*/true);
    RunSeconds(0.5f);
    // The controller outlives the visit: Leave makes its node inactive, and the next Enter uses
    // the same object again. So anything that it doesn't clear on leaving would show up in the
    // next visit.
    const Handle<RealmSceneController> city = RealmSceneController::Current();
    Leave();
    EXPECT_FALSE(city->Node().IsActiveInHierarchy());
    EXPECT_EQ(city->DisplayMode(), RealmDisplayMode::DEFAULT);
    EXPECT_TRUE(city->instantiatedRealmPositionActors.IsEmpty());
    EXPECT_TRUE(city->instantiatedMarches.IsEmpty());
    EXPECT_TRUE(city->instantiatedMinimapToggleLayers.IsEmpty());

    Enter();
    EXPECT_EQ(RealmSceneController::Current(), city);
    EXPECT_TRUE(SitesShownAt({32, 32}));
    EXPECT_TRUE(city->GetMarchActor(march));
}

TEST_F(RealmSceneTest, StaysAsItWasUntilAPauseHasEnded) {
    const DictionaryRef house = Record(rival, {{"x", 35}, {"y", 32}, {"level", 1}});
    const DictionaryRef leaver = Record({101, 12}, {{"x", 32}, {"y", 35}, {"level", 1}});
    Send({house, leaver, WalkingMarch(march, {32, 32}, {38, 32})});
    Enter();
    // The end of the pause doesn't resume the store. It stays paused until the next game state,
    // and the scene keeps showing what it had.
    FrameLoop::SetPaused(true);
    FrameLoop::SetPaused(false);
    RunFrames(5);
    ASSERT_TRUE(Store().Paused());
    EXPECT_TRUE(City().GetMarchActor(march));
    EXPECT_TRUE(SitesShownAt({35, 32}));
    EXPECT_TRUE(SitesShownAt({32, 35}));

    SendGameState({});
    RunFrames(5);
    EXPECT_TRUE(SitesShownAt({32, 35})) << "the state holds only the player's own";
    // The poll brings the house and the march again, but not the site at (32, 35). An object in
    // view that the first poll after a pause leaves out is removed, and here that is the leaver.
    Send({house, WalkingMarch(march, {32, 32}, {38, 32})}, /*segment=*/33);
    RunFrames(5);
    EXPECT_TRUE(City().GetMarchActor(march));
    EXPECT_EQ(SitesShownAt({35, 32}), RealmService::GetSiteAt(35, 32));
    EXPECT_TRUE(SitesShownAt({35, 32}));
    EXPECT_FALSE(SitesShownAt({32, 35})) << "it has gone meanwhile";
}

TEST_F(RealmSceneTest, OpensAnyTileAndAsksForAnUnknownOne) {
    Enter();
    UntakenCalls();
    CityCamera().MoveCameraToTarget({20, 20}, /*animated=*/false);
    // The home is in the store, so the camera goes there without a question to the server. The
    // tile (44, 44) below holds no known site, so the server is asked first, and the camera waits
    // at the home for the answer.
    RealmService::OpenMenuForRealmLocation(32, 32);
    RunSeconds(1);
    EXPECT_NEAR(CityCamera().CurrentCenter().y, 32, 2);
    CityCamera().ReleaseCameraTarget();

    RealmService::OpenMenuForRealmLocation(44, 44);
    RunFrames();
    SentCall call = TakeCall("game/world/get_world_state_by_coordinates");
    EXPECT_NEAR(CityCamera().CurrentCenter().x, 32, 1);
    call.Refuse("No idea");
    RunSeconds(1);
    EXPECT_NEAR(CityCamera().CurrentCenter().x, 44, 1) << "an unknown place can be looked at all the same";

    RealmService::OpenMenuForRealmLocation(50, 50);
    RunFrames();
    call = TakeCall("game/world/get_world_state_by_coordinates");
    // The call is still open when the scene is left. Its answer would normally move the camera,
    // but it must not open the scene again.
    Leave();
    call.Refuse("Sorry, I am late");
    RunSeconds(1);
    EXPECT_FALSE(SceneTransitionController::IsRealmSceneRunning()) << "nobody is pulled back";
}

TEST_F(RealmSceneTest, GuidanceLooksForAnotherRivalOnceTheFirstIsBeaten) {
    Enter();
    // Names a kind of site and its target id, but no place. The place must come from the store or
    // from a search on the server.
    const auto guideToRival = [&] {
        NavigationController::Instance().SetNavigationTarget(
            New<NavigationHint>(DictionaryRef{{"name", "site"}, {"site_type", "world_pve"}, {"target_id", 1}}));
        RunSeconds(0.5f);
    };
    // Needs a search that is waiting for its answer, so a call of this also proves that one was
    // sent. Each rival gets its own x, which shows which of them the camera has reached.
    const auto answerSearch = [&](RealmKey key, int x) {
        const DictionaryRef packet = Packet({Record(key, {{"x", x}, {"y", 20}, {"level", 1}})});
        TakeCall("game/world/find_site").Answer(Json::Write(DictionaryRef{{"world_state", packet}}));
        RunSeconds(1);
        EXPECT_EQ(CityCamera().CurrentCenter().x, x);
    };
    guideToRival();
    answerSearch(rival, 20);
    CityCamera().MoveCameraToTarget({40, 40}, /*animated=*/false);
    // The first rival is in the store by now, so no search is answered here. The camera must come
    // back from 40 to 20 on its own.
    guideToRival();
    EXPECT_EQ(CityCamera().CurrentCenter().x, 20) << "it is known where that is";
    // With the first rival gone from the store, the same hint needs a new search. It finds the
    // second rival at x = 50.
    Send({Deletion(rival, 2)});
    guideToRival();
    answerSearch({101, 12}, 50);
}

TEST_F(RealmSceneTest, ShowingAPlaceLeavesTheWayFree) {
    Enter();
    // Sends the same search as a navigation hint does, but must not leave a navigation target
    // behind.
    RealmService::GoToInstancedSite(/*scopeInfo=*/{}, SiteType::WORLD_PVE, /*siteTechTreeId=*/1);
    const DictionaryRef packet = Packet({Record(rival, {{"x", 20}, {"y", 20}, {"level", 1}})});
    TakeCall("game/world/find_site").Answer(Json::Write(DictionaryRef{{"world_state", packet}}));
    RunSeconds(1);
    EXPECT_EQ(CityCamera().CurrentCenter(), (RealmCoordinate{20, 20}));
    EXPECT_FALSE(NavigationController::Instance().NavigationTarget()) << "it would lead there again at each entry";
}

TEST_F(RealmSceneTest, TheStreetsAreAskedForOnTheWayBackFromTheMinimap) {
    Enter();
    Spy polls;
    // The observer is added after Enter, so the requests made while the scene opened don't count.
    IRealmScene::OnRangeNeeded.Add(polls.Observer<const RealmRange&>());
    City().SetRealmDisplayMode(RealmDisplayMode::MINIMAP, /*animated=*/false);
    RunSeconds(1);
    EXPECT_EQ(polls.TakeCount(), 0);
    // TakeCount also resets the count. The single request expected below was therefore made after
    // this change of mode.
    City().SetRealmDisplayMode(RealmDisplayMode::DEFAULT, /*animated=*/false);
    RunSeconds(1);
    EXPECT_EQ(polls.TakeCount(), 1);
}

TEST_F(RealmSceneTest, TheStreetsStayUntilTheMinimapIsThereAndTheHousesComeBackWithThem) {
    Enter();
    City().SetRealmDisplayMode(RealmDisplayMode::MINIMAP, /*animated=*/false);
    // No frame has run since the change of mode, so the plots are still there. They go within the
    // next half second.
    EXPECT_FALSE(City().instantiatedRealmPositionActors.IsEmpty());
    RunSeconds(0.5f);
    EXPECT_TRUE(City().instantiatedRealmPositionActors.IsEmpty());

    City().SetRealmDisplayMode(RealmDisplayMode::DEFAULT, /*animated=*/true);
    // The loop ends when the home is shown or when the animation is over. The check after it tells
    // the two apart: if the camera still moves, the home was back before the animation ended.
    while (CityCamera().IsAnimating() && !SitesShownAt({32, 32}))
        RunFrames();
    EXPECT_TRUE(CityCamera().IsAnimating());
}

TEST_F(RealmSceneTest, AMoveIsNotLostOnTheWayBackFromTheMinimap) {
    Enter();
    City().SetRealmDisplayMode(RealmDisplayMode::MINIMAP, /*animated=*/false);
    City().SetRealmDisplayMode(RealmDisplayMode::DEFAULT, /*animated=*/true);
    // The move has to arrive while the camera is still on its way back. Its target must win over
    // the place to which that animation leads.
    RunSeconds(0.1f);
    RealmService::GoToRealmLocation(20, 20);
    RunSeconds(4);
    EXPECT_EQ(CityCamera().CurrentCenter(), (RealmCoordinate{20, 20}));
}

TEST_F(RealmSceneTest, AMoveLeadsOutOfTheMinimap) {
    Enter();
    City().SetRealmDisplayMode(RealmDisplayMode::MINIMAP, /*animated=*/true);
    RunSeconds(4);
    // The test doesn't change the display mode itself. The move alone has to close the minimap and
    // then lead to the tile.
    RealmService::GoToRealmLocation(20, 20);
    RunSeconds(8);
    EXPECT_EQ(City().DisplayMode(), RealmDisplayMode::DEFAULT);
    EXPECT_FALSE(player.SeesView("Realm/Minimap"));
    EXPECT_EQ(CityCamera().CurrentCenter(), (RealmCoordinate{20, 20}));
}

TEST_F(RealmSceneTest, AShieldIsShownUntilItRunsOut) {
    Enter();
    // This replaces the record of the home that SetUp sent. The shield has five seconds left when
    // the scene shows it.
    Send({Owned(playerId, home,
                {{"x", 32}, {"y", 32}, {"state", 1}, {"state_expiry_time", Now() + 5}, {"row_version", 2}})});
    RunSeconds(1);
    // The data is fetched once and read twice, so the actor must update this same dictionary.
    // After 1 + 6 = 7 seconds the shield has run out, without a new record from the server.
    const DictionaryRef label = City().instantiatedRealmPositionActors.Get({32, 32})->GetData();
    EXPECT_EQ(label.Get("shield_enabled"), Value(true));
    RunSeconds(6);
    EXPECT_EQ(label.Get("shield_enabled"), Value(false));
}

TEST_F(RealmSceneTest, TheMapIsTheSameHoweverTheServerCutsItUp) {
    // Makes a full visit for each size, because the world must be replaced while the scene is
    // closed. With segments of 16 tiles, (36, 28) lies close to the corner at (32, 32) where four
    // segments meet.
    const auto plotsWith = [&](int segmentSize) {
        SendWorld({{"segment_size", segmentSize}, {"meta", DictionaryRef{{"filename", "City"}}}});
        Enter();
        CityCamera().MoveCameraToTarget({36, 28}, /*animated=*/false);
        RunSeconds(1);
        const std::vector<RealmCoordinate> plots = City().instantiatedRealmPositionActors.Keys();
        Leave();
        return plots;
    };
    const std::vector<RealmCoordinate> plots = plotsWith(16);
    // Without this check, the comparisons below would also pass if no plots were shown at all. The
    // tile is one step of three from the home on each axis.
    EXPECT_THAT(plots, testing::Contains(RealmCoordinate{35, 29}));
    // Several of these sizes don't divide the width of 64, such as 5, 12 and 40, and 100 is larger
    // than the whole world. The order of the plots may differ, but not the set of them.
    for (const int segmentSize : {5, 10, 12, 20, 24, 40, 64, 100})
        EXPECT_TRUE(std::ranges::is_permutation(plotsWith(segmentSize), plots)) << segmentSize;
}

TEST_F(RealmSceneTest, AWorldWithoutSegmentsLeavesTheWayOpen) {
    // A size of 0 can't divide the map into segments. The scene must still open without plots,
    // report an error, and let the player zoom and leave.
    SendWorld({{"segment_size", 0}, {"meta", DictionaryRef{{"filename", "City"}}}});
    Enter();
    EXPECT_TRUE(SceneTransitionController::IsRealmSceneRunning());
    EXPECT_TRUE(City().instantiatedRealmPositionActors.IsEmpty());
    EXPECT_FALSE(log.TakeErrors().empty());

    City().SetRealmDisplayMode(RealmDisplayMode::MINIMAP, /*animated=*/false);
    CityCamera().Zoom(1.2f);
    City().SetRealmDisplayMode(RealmDisplayMode::DEFAULT, /*animated=*/false);
    EXPECT_EQ(CityCamera().CurrentCenter(), (RealmCoordinate{32, 32}));
    Leave();
    EXPECT_FALSE(SceneTransitionController::IsRealmSceneRunning());
}

TEST_F(RealmSceneTest, DamagedFilesLeaveTheirPartOfTheCityEmpty) {
    // The files are damaged before Enter, because the scene reads them from then on. With segments
    // of 16 tiles, the home at (32, 32) is in block 2, 2, as 32 / 16 = 2, so its plot is missing.
    WriteData("maps/city/block_2_2.bin", "nonsense");
    WriteData("maps/city/grids_0_0.bin", "nonsense");
    // This file is well formed, but it belongs to another grid. The loader has to cope with
    // content that doesn't fit the file's name.
    WriteData("maps/city/grids_1_0.bin", ReadFile(ShippedDataFolder() / "maps/city/grids_0_1.bin"));
    Enter();
    EXPECT_FALSE(SitesShownAt({32, 32}));
    const auto lookAround = [&] {
        for (const RealmCoordinate tile : {RealmCoordinate{20, 20}, RealmCoordinate{52, 12}}) {
            CityCamera().MoveCameraToTarget(tile, /*animated=*/false);
            RunSeconds(1);
            EXPECT_EQ(CityCamera().CurrentCenter(), tile);
        }
    };
    lookAround();
    EXPECT_FALSE(log.TakeErrors().empty());
    // The first round's errors were taken above, so any error found now comes from a second
    // attempt to load a file.
    lookAround();
    EXPECT_THAT(log.TakeErrors(), IsEmpty()) << "a file is not loaded again and again";
}

TEST(RealmNavigation, ReadsWhatATargetNames) {
    const auto hint = [](const DictionaryRef& members) { return New<NavigationHint>(members); };
    EXPECT_EQ(RealmService::GetSiteTypeForNavigationHint(hint({{"name", "site"}, {"site_type", "world_pve"}})),
              SiteType::WORLD_PVE);
    // An unknown type gives an empty result and not some default type, and so does a missing hint.
    // A target id is read from text as well: "12" gives 12, while "a" gives nothing.
    EXPECT_FALSE(RealmService::GetSiteTypeForNavigationHint(hint({{"name", "site"}, {"site_type", "Unknown"}})));
    EXPECT_FALSE(RealmService::GetSiteTypeForNavigationHint(nullptr));
    EXPECT_EQ(RealmService::GetTargetIdForNavigationHint(hint({{"name", "site"}, {"target_id", "12"}})), 12);
    EXPECT_FALSE(RealmService::GetTargetIdForNavigationHint(hint({{"name", "site"}, {"target_id", "a"}})));
}

TEST_F(RealmSceneTest, AHeroOfAnUnknownFigureIsSeenOnTheMap) {
    Enter();
    // The style names a figure that can't be loaded. The march must still get an actor, and the
    // log must hold an error.
    Writable(*HeroExtension::GetHero(1)).style = {{"march_actor", "Marches/Dancer"}};
    const DictionaryRef walk = WalkingMarch(march, {32, 32}, {38, 32}, playerId);
    // The component refers to hero 1, whose style was changed above. This is how the march comes
    // to need the unknown figure.
    walk["components"] = ListRef{DictionaryRef{{"component_type", 2}, {"component_id", 1}, {"size", 7}}};
    Send({walk});
    RunSeconds(1);
    EXPECT_TRUE(City().GetMarchActor(march));
    EXPECT_FALSE(log.TakeErrors().empty());
}

TEST_F(RealmSceneTest, ALateAnswerNeitherLeadsBackNorClosesWhatHasBeenOpened) {
    Enter();
    UntakenCalls();
    RealmService::OpenMenuForRealmLocation(50, 50);
    RunFrames();
    // This answer is held back until the player has opened another tile. When it arrives, the
    // camera must stay near x = 32 and not go to 50.
    const SentCall earlier = TakeCall("game/world/get_world_state_by_coordinates");
    RealmService::OpenMenuForRealmLocation(32, 32);
    RunSeconds(1);
    earlier.Answer("{}");
    RunSeconds(2);
    EXPECT_NEAR(CityCamera().CurrentCenter().x, 32, 2);

    RealmService::GoToInstancedSite(/*scopeInfo=*/{}, SiteType::WORLD_PVE, /*siteTechTreeId=*/1);
    const SentCall search = TakeCall("game/world/find_site");
    // The dialog opens while the search is still waiting. The answer then names a site at (20,
    // 20), but it must neither close the dialog nor move the camera.
    Present({"Realm/SecurityDialog", "dialog"});
    const DictionaryRef packet = Packet({Record(rival, {{"x", 20}, {"y", 20}, {"level", 1}})});
    search.Answer(Json::Write(DictionaryRef{{"world_state", packet}}));
    RunSeconds(2);
    EXPECT_TRUE(player.SeesView("Realm/SecurityDialog"));
    EXPECT_NEAR(CityCamera().CurrentCenter().x, 32, 2);
}

} // namespace
} // namespace Pellory
