/*
 * Plays through the city with one client: looking around, following links to places, and sending a
 * march that must survive interruptions. The tests act through the screen or call the game's
 * objects directly, then wait for the state of the scene and the stores before they check it. The
 * city's scene exists just while the player is there, so each check of the camera must come after
 * the city has been entered.
 */
#include "engine/assets/assets.h"
#include "engine/frame/frame_loop.h"
#include "game/boot/pellory_application.h"
#include "game/common/scenes/scene_transition_controller.h"
#include "game/heroes/model/hero_store.h"
#include "game/realm/model/realm_service.h"
#include "game/realm/model/realm_store.h"
#include "game/realm/scene/realm_camera_controller.h"
#include "game/realm/scene/realm_scene_controller.h"
#include "game/realm/ui/realm_link.h"
#include "game/reports/model/realm_activity_report_store.h"
#include "game/story/model/quests/story_quest_store.h"
#include "game/story/ui/quests/story_quest_widget_data_populator.h"
#include "tests/launch/city_fixture.h"

namespace Pellory {
namespace {

class RealmLaunch : public CityLaunchTest {
protected:
    static constexpr RealmCoordinate arcade{29, 32};

    // Must not be called outside the city: `Current` is null there, as the first test checks after
    // going home.
    static RealmSceneController& City() { return *RealmSceneController::Current(); }
    static RealmCameraController& CityCamera() { return City().GetCameraController(); }
    static RealmCoordinate Center() { return CityCamera().CurrentCenter(); }
    static RealmCoordinate HomeTile() { return RealmStore::Instance().UserCitySite()->Coordinate(); }

    /// Flings the city, and waits until it has stopped moving.
    void Fling(Vector2 by) {
        // `by` is the finger's way from the starting point: {0, -300} ends at {375, 400}.
        player.input.Fling({375, 700}, Vector2{375, 700} + by);
        Await([] { return CityCamera().IsStoppingWithin(0); });
        Play(0.5);
    }
};

TEST_F(RealmLaunch, APlayerLooksAroundTheCityAndComesBack) {
    StartNewGame({.livingRoom = 2});
    EnterCity();
    EXPECT_EQ(Center(), HomeTile());
    player.SaveScreenshot("city");

    Fling({0, -300});
    const RealmCoordinate seen = Center();
    EXPECT_GT(seen.y, HomeTile().y) << "the ground follows the finger";
    // The first fling just shows the direction. These six go the same way again and again, to
    // bring the view near the edge of the city.
    for (int fling = 0; fling < 6; ++fling)
        Fling({-320, -400});
    EXPECT_GT(Center().x, 55);
    player.SaveScreenshot("city_edge");

    player.Tap("My City");
    AwaitCity();
    EXPECT_EQ(Center(), HomeTile());

    player.Tap("Minimap");
    // The minimap moves the camera, so the screenshot has to wait until it stands still.
    Await([] { return !CityCamera().IsAnimating(); });
    Play(1);
    player.SaveScreenshot("city_minimap");
    player.PressBack();
    AwaitCity();
    EXPECT_EQ(Center(), HomeTile());

    player.Tap("Home");
    AwaitGame();
    Play(1);
    EXPECT_FALSE(RealmSceneController::Current());
    player.SaveScreenshot("home_after_city");
    // The scene was gone at home, so this entry has to find the home tile anew instead of keeping
    // the old view.
    EnterCity();
    EXPECT_EQ(Center(), HomeTile());
    player.SaveScreenshot("city_again");
}

TEST_F(RealmLaunch, LinksAndStoriesLeadToTheirPlaces) {
    StartNewGame({.hasDailyQuests = true, .livingRoom = 2});
    const Ref<Site> cart = FindSite(SiteType::RESOURCE_NODE);
    // The link is created directly from its asset, so the test doesn't depend on a screen that
    // happens to contain one.
    const Handle<RealmLink> link = Assets::Instantiate("Realm/Link")->GetComponentInChildren<RealmLink>();
    link->SetRealmCoordinate({.tile = cart->Coordinate()});
    link->OnGoToRealmLocation();
    AwaitCity();
    // The tile holds a single site, so the link can open that site's menu in the city itself. The
    // next link leads into a building instead.
    EXPECT_EQ(RealmService::GetSiteAt(cart->x, cart->y)->sitesByZCoordinate.Count(), 1);
    EXPECT_TRUE(player.SeesView("Realm/ResourceNodePreview")) << "the place's menu opens";
    player.SaveScreenshot("city_link");
    player.PressBack();
    // Closing the menu must also release the camera from the place that the link focused on.
    Await([] { return !CityCamera().focusTarget; });

    player.Tap("Home");
    AwaitGame();
    // Opens a link to a site on the floor above the lobby of a building.
    const Handle<RealmLink> upstairs = Assets::Instantiate("Realm/Link")->GetComponentInChildren<RealmLink>();
    upstairs->SetRealmCoordinate({.tile = arcade, .z = 1});
    upstairs->OnGoToRealmLocation();
    // With `z` at 1, the link has to go past the city into the building, and open the site's menu
    // there. That's why the way back leads through "Step Outside".
    Await([] { return SceneTransitionController::IsMultiSiteRunning(arcade); });
    player.WaitForView("Realm/PvePreview");
    player.SaveScreenshot("building_link");
    player.PressBack();
    player.Tap("Step Outside");
    AwaitCity();

    player.Tap("Home");
    AwaitGame();
    const auto& stages = StoryQuestStore::Instance().storyQuestStageInstances;
    // The link below needs the key of a stage, so the quests must have arrived first.
    Await([&] { return !stages.IsEmpty(); });
    const auto task = New<StoryQuestStageTask>();
    // This hook names no coordinates. The game has to find the site by its type and id within the
    // quest stage.
    task->navigationHook = {{"name", "locate_instanced_site"},
                            {"scope", Scope::STORY_QUEST_STAGE},
                            {"site_type", SiteType::WORLD_PVE},
                            {"site_tech_tree_id", 1}};
    StoryQuestWidgetDataPopulator::OnDeepLink({task, static_cast<int>(stages.begin()->key)});
    AwaitCity();
    const RealmCoordinate building = Center();
    // This is an assertion that ends the test, because the next check dereferences the site.
    ASSERT_TRUE(RealmService::GetSiteAt(building));
    // Looks at every floor of the building, since the quest's site needn't be on the ground floor.
    EXPECT_TRUE(std::ranges::any_of(RealmService::GetSiteAt(building)->sitesByZCoordinate, [](const auto& floor) {
        return SiteExtension::IsInstanced(*floor.value);
    })) << "somebody has moved into the attic";
    EXPECT_FALSE(player.IsGuided());
    player.SaveScreenshot("city_story");
}

// Interrupts a march by a pause, by lost connections and by a restart, and expects exactly one
// report of it at the end.
TEST_F(RealmLaunch, AMarchArrivesOnceWhateverHappensToTheGame) {
    StartNewGame({.livingRoom = 2});
    EnterCity();
    const RealmStore& store = RealmStore::Instance();
    SendTo(*FindSite(SiteType::WORLD_PVE));
    const RealmKey march = store.userMarches.begin()->key;
    // The store knows the march before the scene shows it, so its figure needs a separate wait.
    Await([&] { return City().GetMarchActor(march) != nullptr; });
    Play(0.5);
    player.SaveScreenshot("city_march");

    FrameLoop::SetPaused(true);
    EXPECT_TRUE(City().GetMarchActor(march)) << "the city stays as it was";
    FrameLoop::SetPaused(false);
    // Resuming can take several frames. The sockets are dropped after it has finished, so that the
    // two interruptions don't overlap.
    Await([] { return !PelloryApplication::Instance().Pausing() && !RealmStore::Instance().Paused(); });
    server.DropSockets();
    Play(1);
    Quit();
    Launch();
    AwaitGame();
    EnterCity();

    const RealmActivityReportStore& reports = RealmActivityReportStore::Instance();
    // The stores are fetched again after the restart instead of using the earlier reference. A
    // second report for the same march would keep this condition from holding.
    Await([&] { return RealmStore::Instance().userMarches.IsEmpty() && reports.encounterReports.Count() == 1; });
    // A hero without a location is no longer on the way or at a site, so the march has given the
    // hero back.
    EXPECT_FALSE(HeroStore::Instance().userHeroes.At(1)->locationId);
    EXPECT_TRUE(City().instantiatedMarches.IsEmpty());
    log.TakeErrors();
}

} // namespace
} // namespace Pellory
