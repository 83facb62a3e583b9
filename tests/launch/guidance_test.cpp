/*
 * Checks that the pointing hand leads a player to a goal and that the taps it asks for really do
 * the job. Some tests hand a goal straight to NavigationController and tap where the hand points
 * until the controller has no goal any more. Others start a quest at a chosen stage on the server
 * and let the client's own story view show the way. What was reached is then read from the
 * requests that the server counted, the texts on the screen or the view that opened. StartNewGame
 * has to come first, since both ways work on the player whom it sets up.
 */
#include "game/realm/model/realm_scene.h"
#include "localserver/core/world.h"
#include "localserver/story/quest_run.h"
#include "tests/launch/city_fixture.h"
#include "ui/navigation/navigation_controller.h"
#include "ui/navigation/navigation_link.h"

namespace Pellory {
namespace {

// Follow drives goals that a test sets itself, while BeginAt is for goals that come from the
// story.
class GuidanceLaunch : public CityLaunchTest {
protected:
    /// Starts a story at this stage, instead of at its first one.
    void BeginAt(int questId, int stageId) {
        server.WithState([&](LocalServer::State& state) {
            // The stage is overwritten in a clone, so the row in the world's table keeps its own
            // first stage for whoever reads it next.
            const DictionaryRef quest = LocalServer::World::RequireRow("story_quests", questId).AsDictionary().Clone();
            quest["starting_stage_id"] = stageId;
            LocalServer::QuestRun::Start({state, 1}, quest);
        });
    }

    /// Makes the hand on the screen lead the player to a target, and taps what it points at until the target is
    /// reached.
    void Follow(std::string_view target) {
        auto& navigation = NavigationController::Instance();
        const auto goal = New<NavigationHint>(Json::Parse(target).AsDictionary());
        navigation.SetNavigationTarget(goal);
        // The goal counts as reached when the controller drops it, whichever view is open by then.
        // Taps 0 to 7 are allowed, and a ninth round fails the assertion. A fatal assertion only
        // leaves this helper, so the rest of the test still runs.
        for (int taps = 0; navigation.NavigationTarget(); ++taps) {
            ASSERT_LT(taps, 8) << target;
            player.WaitFor("Navigation Pointer");
            player.SaveScreenshot(Format("guidance_{0}_{1}", goal->name, taps));
            player.TapPointedAt();
            Play(0.5);
        }
    }

    /// Expects that the pointing hand doesn't appear again, not even after the next launch.
    void ExpectNoHand() {
        // The hand must be gone both now and after a fresh start, because a client that only
        // forgot it in memory would show it again on the next launch.
        EXPECT_FALSE(player.IsGuided());
        Quit();
        Launch();
        AwaitGame();
        Play(2);
        EXPECT_FALSE(player.IsGuided());
    }
};

TEST_F(GuidanceLaunch, AHandLeadsPastTheCarouselToWhatImprovesAHero) {
    StartNewGame({.livingRoom = 2});
    // Item 401 gives 100 experience, as the next test reads in its description, so three of them
    // are 300 points to feed to hero 1.
    server.ChangePlayer(R"({"user_items": {"401": {"counter_unit_id": 401, "count": 3}}})");
    Play(1);
    Follow(R"({"name": "hero_level_up", "hero_type": "1"})");
    // Exactly one request shows that the hand went as far as the action itself and that no extra
    // tap repeated it.
    EXPECT_EQ(CountRequests("game/hero/feed_experience_items/"), 1);
}

TEST_F(GuidanceLaunch, AHandLeadsToARoomsUpgradeAResearchAndAnItem) {
    StartNewGame({.livingRoom = 2});
    Follow(R"({"name": "room_upgrade", "land_id": "2"})");
    // Goes back until the menu is within reach, so the test needn't know how many views the hand
    // has opened.
    while (!player.CanTap("Menu"))
        player.PressBack();
    EXPECT_EQ(CountRequests("game/city/start_building_construction/"), 1);

    Follow(R"({"name": "research_start", "category_id": "3", "research_id": "301"})");
    EXPECT_EQ(CountRequests("game/requirement/start_research/"), 1);
    while (!player.CanTap("Menu"))
        player.PressBack();

    // Looking at an item is no action to count on the server, so its description is the evidence
    // here.
    Follow(R"({"name": "item_detail", "item_id": "102"})");
    EXPECT_TRUE(player.Sees("Makes a timer 5 minutes shorter. It doesn't work on errands."));
    while (!player.CanTap("Menu"))
        player.PressBack();

    Follow(R"({"name": "item_detail", "item_id": "401"})");
    EXPECT_TRUE(player.Sees("Gives a Razeze 100 experience."));
}

TEST_F(GuidanceLaunch, AHandLeadsIntoACrew) {
    StartNewGame({.livingRoom = 2});
    Follow(R"({"name": "crew_join"})");
    EXPECT_EQ(CountRequests("game/group/request_join/"), 1);
}

TEST_F(GuidanceLaunch, AHandLeadsThroughARoomToWhatIsForSaleForIt) {
    StartNewGame({.livingRoom = 3});
    Follow(R"({"name": "slot_goods", "entity_type": "LAND", "entity_id": "1"})");
    player.WaitFor("Buy");
    while (!player.CanTap("Menu"))
        player.PressBack();

    // The second goal is another room, which gets a building level on the server first. Play then
    // gives the client time to take in the change before the goal is set.
    server.ChangePlayer(R"({"user_lands": {"3": {"building_level": 1}}})");
    Play(1);
    Follow(R"({"name": "slot_goods", "entity_type": "LAND", "entity_id": "3"})");
    player.WaitFor("Buy");
}

TEST_F(GuidanceLaunch, TheStoryShowsTheWayToARoomsProduceToTheBedroomsAndToARival) {
    StartNewGame();
    server.ChangePlayer(R"({"tutorial": {"2": null}})");
    // The change to the tutorial is made before a new launch, so the client starts up with it.
    Quit();
    Launch();
    AwaitGame();
    BeginAt(1, 106);
    Skip(60);
    player.Tap("Quest Detail");
    player.WaitForView("Story/StoryQuestTaskStageDialog");
    player.WaitFor("Navigation Pointer");
    player.SaveScreenshot("guidance_out_of_a_dialog");
    player.TapPointedAt();
    // The same name is awaited twice. Without settling in between, the second wait could be met by
    // the pointer of the first tap, which leads out of the dialog.
    player.Settle();
    player.WaitFor("Navigation Pointer");
    player.SaveScreenshot("guidance_collect");
    player.TapPointedAt();
    Await([&] { return CountRequests("game/resource/collect_produced_resources/") == 1; });
    Play(1);
    ExpectNoHand();

    // Completes the story. The client only reacts to this because the change also contains the story's reward.
    server.ChangePlayer(R"({"story_quests": {"stage_results": {"106": {"stage_id": 106, "completed_count": 1}},
                                             "results": {"1": {"quest_id": 1, "completed_count": 1}}},
                            "user_items": {"102": {"count": 2}}})");
    player.WaitFor("Navigation Pointer");
    player.SaveScreenshot("guidance_calendar");
    player.TapPointedAt();
    Await([&] { return CountRequests("game/check_in/collect_user_check_in_reward") == 1; });
    while (!player.CanTap("Menu"))
        player.PressBack();
    player.WaitFor("Navigation Pointer");
    player.SaveScreenshot("guidance_bedrooms");
    player.TapPointedAt();
    Play(2);
    player.SaveScreenshot("guidance_upstairs");
    // This also relaunches the client, so the next story begins in a fresh one.
    ExpectNoHand();

    // Ends the runs of the first story, so that what is shown from here on comes from quest 3.
    server.WithState([](LocalServer::State& state) { LocalServer::QuestRun::RemoveRuns({state, 1}, 1); });
    server.SetLivingRoom(2);
    BeginAt(3, 306);
    player.WaitFor("Win against two rivals in the city");
    player.Tap("Show Me");
    AwaitCity();
    // For a rival, the story moves the city's camera exactly onto the site instead of bringing up
    // the hand. Hence both this and the check that nobody is guided.
    EXPECT_EQ(IRealmScene::current->CameraCenter(), FindSite(SiteType::WORLD_PVE)->Coordinate());
    EXPECT_FALSE(player.IsGuided());
    player.SaveScreenshot("guidance_rival");
}

TEST_F(GuidanceLaunch, AHandLeadsToTheFirstOfTheErrands) {
    StartNewGame({.livingRoom = 2});
    // Sets the goal without Follow, which would go on tapping until the errand was started. This
    // test has to stop at the list to see where the hand points.
    NavigationController::Instance().SetNavigationTarget(New<NavigationHint>(DictionaryRef{{"name", "errand_start"}}));
    while (!player.SeesView("Events/DurationQuestListDialog")) {
        player.WaitFor("Navigation Pointer");
        player.TapPointedAt();
        player.Settle();
    }
    player.WaitFor("Navigation Pointer");
    Play(2);
    player.SaveScreenshot("guidance_errands");
    // Greater y is higher up, so the link in use must lie at or above every link in the list. With
    // links at 300, 200 and 100, only the one at 300 passes.
    const float height = NavigationController::Instance().CurrentNavigationLink()->Node().Position().y;
    for (const Handle<NavigationLink>& link : player.Find("Errand List").GetComponentsInChildren<NavigationLink>())
        EXPECT_GE(height, link->Node().Position().y);
}

TEST_F(GuidanceLaunch, TheStoryShowsTheRoomThatItSpeaksOf) {
    StartNewGame({.livingRoom = 3});
    server.ChangePlayer(R"({"user_lands": {"4": {"building_level": 3}}})");
    BeginAt(9, 902);
    player.WaitFor("Next Quest");
    // Pages through the quests until the one with this task is shown, as another may come first.
    while (!player.Sees("Buy a piece of furniture"))
        player.Tap("Next Quest");
    player.Tap("Show Me");
    player.WaitForView("Equipment/FurnitureSlotInventoryPopup");
    player.WaitFor("Potted Palm");
    player.SaveScreenshot("guidance_conservatory");
}

TEST_F(GuidanceLaunch, TheStoryShowsFurnitureInItsRoomFromTheCity) {
    StartNewGame({.livingRoom = 3});
    BeginAt(40, 4004);
    EnterCity();
    // Moves on to the next quest only if the one on view has nothing to show.
    const auto showMe = [&] {
        if (!player.CanTap("Show Me"))
            player.Tap("Next Quest");
        player.Tap("Show Me");
    };
    // The same button must lead to each piece in turn, so each purchase has to move the story on
    // before the next round.
    for (const char* piece : {"Oak Wardrobe", "Old Guitar"}) {
        showMe();
        player.WaitForView("Equipment/FurnitureSlotInventoryPopup");
        Play(2);
        player.Tap(piece);
        player.SaveScreenshot("guidance_furniture_to_buy");
        player.Tap("Buy");
        player.WaitForView("Home/RazezeRoomOverlay");
        player.PressBack();
        Play(1);
    }
    // With both pieces bought, the button opens the preview of a slot that is already furnished,
    // no longer the choice of goods.
    showMe();
    player.WaitForView("Equipment/FurnitureSlotPreviewPopup");
    Play(2);
    player.SaveScreenshot("guidance_furniture_to_improve");
    player.Tap("Level Up");
    while (!player.CanTap("Next Quest"))
        player.PressBack();

    server.WithState([](LocalServer::State& state) {
        // Raises every piece that the player owns, so it doesn't matter which one the task asks
        // for. After that the button must lead to the choice of goods again.
        for (const auto& [id, piece] : LocalServer::Player(state, 1).Rows("user_equipment_instances")) {
            piece.AsDictionary().Set("a_progression", 6);
            piece.AsDictionary().Set("b_progression", 2);
        }
    });
    Play(1);
    showMe();
    player.WaitForView("Equipment/FurnitureSlotInventoryPopup");
}

} // namespace
} // namespace Pellory
