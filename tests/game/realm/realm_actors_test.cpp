/*
 * Tests the actors that show sites and marches on the map, along with a plain tile and the label
 * of a preview. The fixture loads a block of the city, and records sent to the client reach its
 * plots through the store. The tests then read the data that a plot shows, the order of the
 * marches at one spot and the steps of the camera. Two of them check that a plot or a march gives
 * the camera back through a callback exactly once.
 */
#include "engine/assets/assets.h"
#include "engine/canvas/canvas_group.h"
#include "engine/render/material.h"
#include "engine/render/renderer.h"
#include "engine/text/text.h"
#include "engine/window/screenshot.h"
#include "game/realm/scene/actors/map_preview_canvas_controller.h"
#include "game/realm/scene/actors/march_actor.h"
#include "game/realm/scene/actors/realm_position_actor.h"
#include "game/realm/scene/actors/segment_actor.h"
#include "game/realm/scene/actors/spot_marches.h"
#include "game/realm/scene/map/segment_actor_m3.h"
#include "tests/game/realm/realm_fixture.h"
#include "ui/views/view_manager.h"

namespace Pellory {
namespace {

/// Tests with one block of the game's real city. The block begins at the tile (32, 32), and the camera looks at it as
/// in the game.
class RealmActorsTest : public RealmTest {
protected:
    static constexpr RealmKey me{100, playerId};
    static constexpr RealmKey rival{101, 11};

    void SetUp() override {
        RealmTest::SetUp();
        // The view has to be written before it is instantiated below, where the address
        // `BlockUnderTest` stands for the file `block_under_test.xml`.
        WriteData("views/block_under_test.xml", R"(
            <Node>
              <Include address="Framework/ViewManager"/>
              <Node tag="MainCamera" position="365 110 265" rotation="50 0 0">
                <Camera fieldOfView="40" background="#9ADF80" layers="Default"/>
              </Node>
              <Include id="block" address="maps/city/block_2_2"/>
            </Node>)");
        const auto view = Assets::Instantiate("BlockUnderTest");
        block = view->GetComponentInChildren<SegmentActorM3>();
        // The bounds are the start and end of x, then the start and end of y, so the block spans
        // 16 tiles each way.
        block->Setup({32, 48, 32, 48});
        for (const Handle<RealmPositionActor>& plot : block->RealmPositionActors())
            plot->SetZone(2);
    }

    // Searches the plots of the block and gives null if none has this coordinate. The tests use
    // the result without a check, so they have to name a tile that has a plot, such as (35, 32).
    Handle<RealmPositionActor> Plot(RealmCoordinate tile) {
        for (const Handle<RealmPositionActor>& plot : block->RealmPositionActors()) {
            if (plot->Coordinate() == tile)
                return plot;
        }
        return nullptr;
    }

    /// Sends these records to the client. Then updates all plots, so that they show the sites that now stand there.
    void ShowOnPlots(const std::vector<DictionaryRef>& records) {
        Send(records);
        for (const Handle<RealmPositionActor>& plot : block->RealmPositionActors())
            plot->UpdateModel(Store().sitesByCoordinateMap.Get(plot->Coordinate()));
        RunFrames(3);
    }

    // Copies `members` into a new dictionary, so the caller's stays as it is. A member called x, y
    // or z would replace the argument. Sites on the same tile differ by `z`, and the plot shows
    // the higher one.
    static DictionaryRef OnTile(int x, int y, int z, const DictionaryRef& members = {}) {
        const DictionaryRef siteMembers{{"x", x}, {"y", y}, {"z", z}};
        for (const auto& [key, value] : members)
            siteMembers.Set(key, value);
        return siteMembers;
    }

    static DictionaryRef Hero(int type) {
        return {{"components", ListRef{DictionaryRef{{"component_type", 2}, {"component_id", type}, {"size", 7}}}}};
    }

    /// Returns the members of a march that sets out in `start` seconds and arrives in `end` seconds.
    static DictionaryRef Route(int fromX, int fromY, int toX, int toY, int start, int end, int hero) {
        // A negative `start` means that the march has left already. With -4 and 12, it is 4
        // seconds into a trip of 16, so a quarter of its time is over.
        const DictionaryRef marchMembers = Hero(hero);
        for (const auto& [key, value] : DictionaryRef{{"source_x", fromX},
                                                      {"source_y", fromY},
                                                      {"destination_x", toX},
                                                      {"destination_y", toY},
                                                      {"departure_time", Now() + start},
                                                      {"source_time", Now() + start},
                                                      {"destination_time", Now() + end},
                                                      {"arrival_time", Now() + end},
                                                      {"speed", 0.5}})
            marchMembers.Set(key, value);
        return marchMembers;
    }

    Handle<SegmentActorM3> block;
};

TEST_F(RealmActorsTest, PlotsShowWhatStandsOnThem) {
    // Two sites share the tile (35, 35), one at z 0 and one at z 1. The checks on `building` below
    // depend on this.
    ShowOnPlots(
        {Owned(playerId, me, OnTile(35, 32, 0, {{"level", 3}, {"owner_username", "Tester"}})),
         Owned(strangerId, {100, strangerId}, OnTile(38, 32, 0, {{"level", 6}, {"owner_username", "<b>Hazel</b>"}})),
         Owned(mateId, {100, mateId}, OnTile(32, 35, 0, {{"level", 1}, {"owner_username", "Otis"}})),
         Record(rival, OnTile(38, 35, 0, {{"level", 1}})), Record({102, 12}, OnTile(32, 38, 0, {{"level", 1}})),
         Record({102, 14}, OnTile(41, 38, 0, {{"level", 2}})), Record({103, 13}, OnTile(38, 38, 0, {{"level", 1}})),
         Record({104, 15}, OnTile(35, 35, 0, {{"level", 1}, {"name", "Corner Café"}})),
         Record({101, 16}, OnTile(35, 35, 1, {{"level", 2}})),
         MarchTo(rival, playerId, {220, 1}, ",1,,,,,101,,1", Route(35, 32, 38, 35, -4, 12, 1))});

    const auto march = Assets::Instantiate("Realm/MarchActor")->GetComponent<MarchActor>();
    march->SetupMarch(Store().marches.At({220, 1}));
    RunFrames(5);
    // The folder is found through the path of the running program, so the picture lands beside it
    // whatever the working directory is. The link under /proc exists on Linux.
    const std::filesystem::path folder = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "screenshots";
    std::filesystem::create_directories(folder);
    Screenshot::Save(folder / "city_block.png");

    const DictionaryRef home = Plot({35, 32})->GetData();
    EXPECT_EQ(home.Get("name"), Value("Tester"));
    EXPECT_EQ(home.Get("level"), Value(3));
    EXPECT_EQ(home.Get("is_player_site"), Value(true));
    // The site at z 1 is the one shown. Its level comes as text, while the level of the home is a
    // number.
    const DictionaryRef building = Plot({35, 35})->GetData();
    EXPECT_EQ(building.Get("name"), Value("Grand Arcade"));
    EXPECT_EQ(building.Get("level"), Value("2"));
    // `building` was fetched before this deletion and has the new values after it, so the plot
    // updates its dictionary in place and the test needn't fetch it again.
    Send({Deletion({101, 16}, 2)});
    EXPECT_EQ(building.Get("name"), Value("Corner Café")) << "only its lobby is left";
    EXPECT_EQ(building.Get("show_level"), Value(true));
    const DictionaryRef target = Plot({38, 35})->GetData();
    EXPECT_EQ(target.Get("user_march_count"), Value(1));
    EXPECT_EQ(target.Get("is_march_moving"), Value(true));

    constexpr RealmKey next{101, 17};
    // The end of the old site and the new one come in one batch, and the plot has to have a site
    // even before the next frame runs.
    Send({Deletion(rival, 2), Record(next, OnTile(38, 35, 0, {{"level", 1}}))});
    EXPECT_EQ(target.Get("has_site"), Value(true)) << "it makes way for another, and no free plot is seen between them";
    RunFrames();
    Send({Deletion(next, 2)});
    RunFrames();
    EXPECT_EQ(target.Get("has_site"), Value(false));
    // The march itself hasn't been deleted, but a plot without a site counts none.
    EXPECT_EQ(target.Get("user_march_count"), Value(0));
    march->DespawnMarch();
    RunFrames();
}

TEST_F(RealmActorsTest, AFightComesBeforeAJobAndTheElderMarchFirst) {
    const RealmKey job(102, 12);
    Send({Record(rival, OnTile(38, 35, 0, {{"level", 1}})), Record(job, OnTile(38, 35, 1, {{"level", 1}}))});
    // These marches arrived 30 seconds ago, after a trip of 30 seconds, and now stay at their
    // target.
    const auto stationed = [&](int hero) {
        const DictionaryRef members = Route(35, 32, 38, 35, -60, -30, hero);
        members["stationing_model_type"] = 1;
        return members;
    };
    // Marches 2 and 3 are at the fight with the same times, so the lower id goes first. March 1
    // follows with the job. March 4 heads for the fight but is still on its way, so it comes last.
    // March 5 leaves this tile for the player's home and isn't shown here.
    Send({MarchTo(job, playerId, {220, 1}, ",1,,,,,102,,6", stationed(1)),
          MarchTo(rival, playerId, {220, 2}, ",1,,,,,101,,1", stationed(2)),
          MarchTo(rival, playerId, {220, 3}, ",1,,,,,101,,1", stationed(3)),
          MarchTo(rival, playerId, {220, 4}, ",1,,,,,101,,1", Route(35, 32, 38, 35, -1, 30, 4)),
          MarchTo(me, playerId, {220, 5}, ",1,,,,,100,,1", Route(38, 35, 35, 32, -1, 30, 4))});
    const SpotMarches spotMarches({38, 35});
    std::vector<Ref<March>> marches;
    for (const auto& [key, march] : Store().userMarches) {
        if (spotMarches.ShouldDisplayMarch(*march))
            marches.push_back(march);
    }
    // The sort needs a strict order, so `IsShownBefore` must give false for two marches that rank
    // alike.
    std::ranges::sort(marches, [&](const auto& a, const auto& b) { return spotMarches.IsShownBefore(*a, *b); });
    EXPECT_EQ(Ids(marches), (IdList{2, 3, 1, 4}));
}

TEST_F(RealmActorsTest, TheCameraIsFreedOnceByTheViewOfAPlot) {
    int releases = 0;
    bool isFocused = true;
    const Handle<RealmPositionActor> plot = Plot({35, 32});
    // Releasing the camera dismisses the view, and dismissing the view can release the camera. The
    // flag is cleared before `DismissSiteUI` is called, so a release from inside it does nothing
    // and isn't counted twice.
    const Callback<> release{&Store(), [&] {
                                 if (std::exchange(isFocused, false)) {
                                     ++releases;
                                     plot->DismissSiteUI();
                                 }
                             }};
    plot->ShowSiteUI(/*focusCamera=*/nullptr, release);
    RunFrames(5);
    ViewManager::Instance().DismissAllViews();
    RunFrames(60);
    EXPECT_EQ(releases, 1);

    isFocused = true;
    plot->ShowSiteUI(/*focusCamera=*/nullptr, release);
    RunFrames(5);
    // The camera counts as gone before the dismissal, so a release that still comes must leave the
    // count at 1.
    isFocused = false;
    plot->DismissSiteUI();
    RunFrames(60);
    EXPECT_EQ(releases, 1) << "the camera has gone on already";
}

TEST_F(RealmActorsTest, ACameraThatFollowsAMarchGoesOnIntoTheBuildingOnce) {
    RecordingRealmScene scene;
    ShowOnPlots(
        {Record({104, 15}, OnTile(35, 35, 0, {{"level", 1}})), Record({101, 16}, OnTile(35, 35, 1, {{"level", 2}}))});
    Send({MarchTo({104, 15}, playerId, {220, 1}, ",1,,,,,104,,5", Route(35, 32, 35, 35, -3, 3, 1))});
    const auto march = Assets::Instantiate("Realm/MarchActor")->GetComponent<MarchActor>();
    march->SetupMarch(Store().marches.At({220, 1}));
    int releases = 0;
    march->OnWillGainCameraFocus(/*focusCamera=*/nullptr, {&Store(), [&] { ++releases; }});
    RunFrames(2);
    EXPECT_EQ(scene.steps.size(), 1u) << "to its destination";
    scene.steps.clear();
    WriteData("views/letter.xml", "<View/>");
    const ViewHash letter = ViewManager::Instance().PresentView("Letter", "dialog");
    // The march arrives within these 5 seconds, as its trip has 3 left, but the open dialog holds
    // the camera back. The camera enters the building after the dialog is dismissed.
    RunSeconds(5);
    EXPECT_THAT(scene.steps, testing::IsEmpty()) << "the player reads";
    ViewManager::Instance().DismissView(letter);
    RunFrames(60);
    EXPECT_THAT(scene.steps, testing::Contains("enter 1 2")) << testing::PrintToString(scene.steps);
    const size_t steps = scene.steps.size();
    RunFrames(5);
    EXPECT_EQ(scene.steps.size(), steps);
    march->DespawnMarch();
    RunFrames();
    EXPECT_EQ(releases, 1);
}

TEST_F(RealmActorsTest, APlainTileLiesAtItsSegmentBeneathAPreviewsLabel) {
    // The label starts at sibling index 0, with an empty node after it. `ShowInfo` has to move it
    // to the end, index 1, and make it visible, since its alpha starts at 0.
    WriteData("views/plain_map.xml", R"(
        <Node>
          <Node id="tile"><QuadRenderer/><SegmentActor renderer="@self"/></Node>
          <Node layer="UI"><Canvas/><MapPreviewCanvasController text="@label" transform="@label" group="@label"/>
            <Text id="label"><CanvasGroup alpha="0"/></Text>
            <Node/>
          </Node>
        </Node>)");
    const auto map = Assets::Instantiate("PlainMap");
    RunFrames();
    const Handle<SegmentActor> tile = map->GetComponentInChildren<SegmentActor>();
    tile->Setup({50, 60, 20, 30});
    // One tile measures 10 units, so x 50 becomes 500, and y 20 becomes 200 on the z axis.
    EXPECT_EQ(tile->Node().Position(), Vector3(500, 0, 200));
    EXPECT_FLOAT_EQ(tile->GetComponent<Renderer>()->OwnMaterial()->GetColor("_BaseColor").r, 0.7F);

    const Handle<MapPreviewCanvasController> preview = map->GetComponentInChildren<MapPreviewCanvasController>();
    const Handle<CanvasGroup> label = map->GetComponentInChildren<CanvasGroup>();
    preview->ShowInfo(3, 4, "Old Town");
    EXPECT_EQ(label->GetComponent<Text>()->GetText(), "Old Town");
    EXPECT_EQ(label->Node().LocalPosition(), Vector3(3, 4, 0));
    EXPECT_EQ(label->Node().SiblingIndex(), 1);
    EXPECT_EQ(label->Alpha(), 1);
    preview->HideInfo();
    EXPECT_EQ(label->Alpha(), 0);
}

} // namespace
} // namespace Pellory
