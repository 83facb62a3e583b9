/*
 * Walks one building's interior scene through loading, presenting and dismissing, and checks what
 * its HUD and floor slots show. The fixture sends four sites on one tile, loads the scene
 * additively and finds its controller, whose hooks Enter and Leave then call in the order of a
 * scene switch. While the scene is up, the tests change the world with Send or RemoveBuilding.
 * They read the outcome from the screen through player, from the populators' data or from the
 * controller itself.
 */
#include "engine/camera/camera.h"
#include "game/realm/model/realm_service.h"
#include "game/realm/scene/interior/multi_site_interior_agent_manager.h"
#include "game/realm/scene/interior/multi_site_interior_controller.h"
#include "game/realm/scene/interior/multi_site_interior_scene_controller.h"
#include "game/realm/ui/buildings/building_preview_populator.h"
#include "game/realm/ui/buildings/multi_site_interior_hud_populator.h"
#include "game/realm/ui/buildings/multi_site_interior_populator.h"
#include "tests/game/realm/realm_fixture.h"
#include "tests/journeys/journey_fixture.h"
#include "ui/assets/asset_manager.h"

namespace Pellory {
namespace {

constexpr RealmCoordinate tile{5, 5};

/// The shipped scene of a building's interior, with a lobby, two rivals and a job.
class InteriorSceneTest : public WithInterface<RealmTest> {
protected:
    void SetUp() override {
        WithInterface::SetUp();
        Assets::Instantiate("Core/SceneTransitions");
        // Gives the building floors 0 to 3. SiteOn derives the ids 10 to 13 from the floors, and
        // the tests address single floors by them, such as {102, 12} for the job on floor 2.
        Send({SiteOn(0, 104, 1), SiteOn(1, 101, 1), SiteOn(2, 102, 1), SiteOn(3, 101, 2)});
        Await(AssetManager::LoadScene("Core/Scenes/Realm/MultiSiteInterior", LoadSceneMode::Additive));
        scene = SceneManager::FindComponent<MultiSiteInteriorSceneController>();
    }

    // The id is 10 + z, so two floors of the same type, like the two of type 101, still have
    // different keys.
    static DictionaryRef SiteOn(int z, int type, int level) {
        return Record({type, 10 + z}, {{"x", tile.x}, {"y", tile.y}, {"z", z}, {"level", level}, {"size", 700}});
    }

    // Presenting may start only when the loading operation is done, so frames run until then. The
    // extra frames at the end let the presented views fill in before a test reads them.
    void Enter(int interiorType = 1) {
        const Ref<IOperationHandle> loading =
            scene->PrepBeforePresent({interiorType, RealmService::GetSiteAt(tile), /*zone=*/1});
        while (!loading->IsDone())
            RunFrames();
        scene->OnWillPresent();
        scene->OnDidPresent();
        RunFrames(5);
    }

    // Takes down what Enter has presented. The cleanup comes last, after the scene has been told
    // that it is dismissed.
    void Leave() {
        scene->OnWillDismiss();
        scene->OnDidDismiss();
        scene->CleanupAfterDismiss();
        RunFrames(5);
    }

    /// Removes the building with everything in it.
    void RemoveBuilding() {
        // These keys must match the sites sent in SetUp. If one is left out, the building keeps a
        // floor and has not vanished.
        Send({Deletion({104, 10}), Deletion({101, 11}), Deletion({102, 12}), Deletion({101, 13})});
        player.Settle();
    }

    Handle<MultiSiteInteriorSceneController> scene;
};

TEST_F(InteriorSceneTest, ShowsWhoIsOnEachFloorAndOpensItsSite) {
    // Takes the type of the target site from the floor, so z must be 0 to 2; at() throws for
    // anything else. Both times lie in the past, which makes the visitors count as arrived.
    const auto visitor = [](int64_t id, int owner, int hero, int z, const std::string& description,
                            int stationingModelType) {
        const std::array siteTypesByFloor{104, 101, 102};
        return MarchTo({siteTypesByFloor.at(z), 10 + z}, owner, {220, id}, description,
                       {{"owner_username", owner == playerId ? "Tester" : "Hazel"},
                        {"destination_x", tile.x},
                        {"destination_y", tile.y},
                        {"destination_z", z},
                        {"destination_time", Now() - 9},
                        {"arrival_time", Now() - 5},
                        {"stationing_model_type", stationingModelType},
                        {"components", ListRef{DictionaryRef{{"component_type", 2}, {"component_id", hero}}}}});
    };
    Send({visitor(1, playerId, 1, 0, ",,,,,,104,,5,", 1), visitor(2, strangerId, 2, 0, ",,,,,,104,,5,", 1),
          visitor(3, strangerId, 3, 1, ",1,,,,300,101,,1,", 3), visitor(4, playerId, 4, 2, ",,,,,302,102,,6,", 3)});
    Enter();
    RunSeconds(2);
    player.SaveScreenshot("interior_floors");
    for (const char* text : {"Lobby", "Tester", "Hazel", "At lobby", "In drama"})
        EXPECT_TRUE(player.Sees(text)) << text;
    const ListRef visitors =
        SceneManager::FindComponent<MultiSiteInteriorHudPopulator>()->GetData()["visitor_list"].As<ListRef>();
    // The player's own march comes first, ahead of the stranger's.
    EXPECT_TRUE(visitors[0].Get("on_player_preview_params").AsList()[0].As<Ref<March>>()->OwnedByMe());
    EXPECT_TRUE(RealmService::ShouldUseInteriorScene(1));
    Leave();
    EXPECT_FALSE(player.Sees("Lobby"));
}

TEST_F(InteriorSceneTest, InstancedFloorsTakeTurnsInTheAttic) {
    constexpr int first = RealmService::INSTANCED_SITE_MIN_Z + 3, second = first + 1;
    // Fetches the data anew on each call, since a Send in between may change it. The first
    // parameter of slot 4 is the z of the floor shown there.
    const auto floorInTheAttic = [] {
        const DictionaryRef data = SceneManager::FindComponent<MultiSiteInteriorPopulator>()->GetData();
        return data["slot_data"].AsList()[4].Get("show_slot_info_params").AsList()[0];
    };
    Send({SiteOn(first, 101, 1)});
    Enter();
    EXPECT_EQ(floorInTheAttic(), first);
    // The newcomer must wait: the slot stays with the floor that had it first until that floor's
    // site is deleted.
    Send({SiteOn(second, 102, 1)});
    EXPECT_EQ(floorInTheAttic(), first);
    Send({Deletion({101, 10 + first})});
    EXPECT_EQ(floorInTheAttic(), second);
    Leave();
}

TEST_F(InteriorSceneTest, ASignShowsLessAndLessOfAJobThatSomebodyDoes) {
    const auto shownAmount = [] {
        const DictionaryRef data = SceneManager::FindComponent<MultiSiteInteriorPopulator>()->GetData();
        return data["slot_data"].AsList()[2].Get("site_hp").As<float>();
    };
    Enter();
    const float wholeAmount = shownAmount();
    // The job lasts 20 seconds and 10 of them pass, so half the amount should be left. For a whole
    // of 700 that is 350, give or take 70, which allows for about two seconds of inaccuracy.
    Send({Owned(strangerId, {304, 7},
                {{"site_object_type", 102}, {"site_object_id", 12}, {"start_time", Now()}, {"end_time", Now() + 20}})});
    RunSeconds(10);
    EXPECT_NEAR(shownAmount(), wholeAmount / 2, wholeAmount / 10);
    Leave();
}

TEST_F(InteriorSceneTest, UsesWhatWasPreloadedAndReloadsForAnotherBuilding) {
    // Preloading knows the interior type but no building. A controller therefore exists before
    // Enter, while the tile doesn't count as shown yet.
    scene->OnPreload(1);
    while (!scene->GetActiveInteriorController())
        RunFrames();
    const Handle<MultiSiteInteriorController> preloaded = scene->GetActiveInteriorController();
    EXPECT_FALSE(scene->IsShowingMultiSite(tile));
    Enter();
    // Enter asks for interior type 1 too, so it has to take over the preloaded controller instead
    // of loading another.
    EXPECT_EQ(scene->GetActiveInteriorController(), preloaded);

    const Ref<MultiSite> here = RealmService::GetSiteAt(tile);
    EXPECT_FALSE(scene->ShouldReloadScene({1, here, 2})) << "the zone makes no difference";
    // Enter presented type 1 with this building. Another interior type, or a building on another
    // tile, needs a reload.
    EXPECT_TRUE(scene->ShouldReloadScene({2, here, 1}));
    EXPECT_TRUE(scene->ShouldReloadScene({1, New<MultiSite>(RealmCoordinate{6, 5}), 1}));
    // A preload can be cancelled only before the scene runs; now the call has to log an error.
    scene->OnCancelPreload();
    EXPECT_THAT(log.TakeErrors(), testing::ElementsAre(testing::HasSubstr("while the scene is running")));
    Leave();
    // The handle turns false once its controller is destroyed, so this shows that leaving also
    // disposes of what was preloaded.
    EXPECT_FALSE(preloaded);
}

TEST_F(InteriorSceneTest, ABuildingThatVanishesClosesItsPreviewAndLeavesTheWayOut) {
    // Declared outside the lambda because BuildArgs takes its address, and a local of the lambda
    // would be gone when the arguments are used.
    BuildingPreviewPopulator::ZoneObservable zone;
    const auto preview = [&] {
        return BuildingPreviewPopulator::BuildArgs(1, &zone, RealmService::GetSiteAt(tile), {});
    };
    Present({"Realm/BuildingPreview", "dialog"}, preview());
    EXPECT_TRUE(player.Sees("Floors in use: 4"));
    zone.SetVal(1);
    CloseAllViews();

    Enter();
    Present({"Realm/BuildingPreview", "dialog"}, preview());
    // The scene stays up without its building. The way out must still work then, or the player
    // would be stuck inside.
    RemoveBuilding();
    EXPECT_FALSE(player.SeesView("Realm/BuildingPreview"));
    EXPECT_FALSE(player.Sees("Lobby"));
    EXPECT_TRUE(player.CanTap("Step Outside"));
    Leave();
}

} // namespace
} // namespace Pellory
