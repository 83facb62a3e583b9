/*
 * Loads the real home scene and plays through its floors, rooms, camera and furniture. Input goes
 * in as camera pans, room clicks, events in the ObserverStore and server answers; results are read
 * from the current floor, the camera's focus, the scale of the rooms and the open views. A focused
 * room, its screen and a change of floor all lay claim to the one camera, and many tests let one
 * of them cut in on another. Changes and fades take time, so frames or seconds pass before a
 * result is read.
 */
#include "app/metrics/base_metrics_delegate.h"
#include "app/metrics/shared_metrics_manager.h"
#include "engine/assets/assets.h"
#include "engine/camera/camera.h"
#include "engine/particles/particle_system.h"
#include "engine/render/material.h"
#include "engine/render/sprite.h"
#include "engine/render/sprite_renderer.h"
#include "game/common/pellory_view_constants.h"
#include "game/core/stores/observer_store.h"
#include "game/home/scene/furniture_slot_controller.h"
#include "game/home/scene/home_scene_controller.h"
#include "game/home/scene/home_scene_layer_manager.h"
#include "game/home/scene/home_scene_references.h"
#include "game/home/scene/main_room_controller.h"
#include "game/home/scene/roomy_room_controller.h"
#include "game/home/ui/main_room_populator.h"
#include "tests/game/harness/answers.h"
#include "tests/journeys/journey_fixture.h"
#include "ui/assets/asset_manager.h"
#include "ui/camera/camera_touch_handler.h"
#include "ui/widgets/collections/prefab_widget.h"

namespace Pellory {
namespace {

/// Tests of the game's real home scene. The home has a living room and a study, and no bedrooms at first. The study
/// isn't renovated yet.
class HomeSceneTest : public JourneyTest {
protected:
    // The lands are received before the scene loads, so its rooms find their state when they
    // start. PrepBeforePresent is called by hand, because the scene is loaded directly here.
    void SetUp() override {
        JourneyTest::SetUp();
        ReceiveGameState(R"({"user_lands": {
            "1": {"land_id": 1, "state": 600, "building_id": 1, "building_level": 1},
            "3": {"land_id": 3, "state": 600, "building_id": 3, "building_level": 0}}})");
        Assets::Instantiate("Core/Vignette");
        Await(AssetManager::LoadScene("Core/Scenes/Home/Home", LoadSceneMode::Additive));
        SceneManager::FindComponent<HomeSceneController>()->PrepBeforePresent({});
        RunFrames(5);
    }

    static HomeSceneLayerManager& Floors() { return HomeSceneLayerManager::Instance(); }
    static InteriorCameraController& HomeCamera() { return *HomeSceneReferences::Instance().homeCamera; }
    static float FacadeHeight() { return Floors().Node().Find("Facade")->LocalScale().y; }

    // The rooms are siblings, so any one of them leads to the parent, where the wanted one is
    // found by its node's name.
    static MainRoomController& Room(std::string_view name) {
        return *SceneManager::FindComponent<MainRoomController>()
                    ->Node()
                    .Parent()
                    ->Find(name)
                    ->GetComponent<MainRoomController>();
    }

    static std::vector<Handle<Renderer>> PiecesIn(const FurnitureSlotController& slot) {
        return slot.GetComponentInChildren<PrefabWidget>()->Node().GetComponentsInChildren<Renderer>();
    }
    static float Alpha(const Handle<Renderer>& piece) { return piece->OwnMaterial()->GetColor().a; }

    // Ids start at 11 on each call, so `count` is the total and not an addition: 4 and then 5
    // leaves five bedrooms, with the first four sent twice.
    void AddBedrooms(int count) {
        for (int id = 11; id < 11 + count; ++id)
            Receive(Answers::Land(id, 1, 11));
    }

    /// Drags the camera beyond its upper limit, or beyond the lower one if `amount` is negative, and holds it there.
    void Overscroll(float amount) {
        // The factor turns `amount` into a pan, about 43.3 for each unit, so 2.9 becomes a pan of
        // about 126.
        HomeCamera().Pan({0, amount * 50 * std::cos(30 * degreesToRadians)}, {});
        RunFrames(3);
    }
    // Ending the pan decides between rolling back and changing floor, and the second lets either
    // one finish.
    void LetGo() {
        HomeCamera().OnPanEnd({});
        RunSeconds(1);
    }
};

TEST_F(HomeSceneTest, FloorsFollowTheBedroomsAndEveryRequestCompletes) {
    // A floor holds four bedrooms above the main one: four bedrooms make 2 layers, and the fifth
    // opens a third.
    for (const auto& [bedrooms, layers] : {std::pair{0, 1}, {4, 2}, {5, 3}}) {
        AddBedrooms(bedrooms);
        EXPECT_EQ(Floors().TotalLayers(), layers);
    }
    int completions = 0;
    // Layer 0 is the current one, and -1 and 3 lie outside 0 to 2. Nothing moves, but the
    // callbacks must still run, or a caller would wait forever.
    for (const int refused : {0, -1, 3})
        Floors().GoToLayer(refused, [&] { ++completions; });
    EXPECT_EQ(completions, 3);

    // Five frames in, the current layer is still 0. Going up then ends at 2, because the step
    // counts from the floor being headed for, and the request that was cut short completes at
    // once.
    Floors().GoToLayer(LayerType::Razeze, 0, [&] { ++completions; });
    RunFrames(5);
    EXPECT_EQ(Floors().CurrentLayer(), 0);
    Floors().GoUpOneLayer();
    EXPECT_EQ(completions, 4) << "the first change was completed at once";
    RunSeconds(1);
    EXPECT_EQ(Floors().CurrentLayer(), 2);
    EXPECT_FLOAT_EQ(FacadeHeight(), 2);
    EXPECT_NEAR(HomeCamera().GetTargetPosition(BaseCameraController::ScreenCenter()).y, 30, 1e-3);

    const auto rooms = Floors().Node().GetComponentsInChildren<RoomyRoomController>();
    ASSERT_EQ(rooms.size(), 4u);
    // Index 5 is the second room of the upper floor, 4 + 1. Only five bedrooms exist, so it is
    // empty, and removing these buildings from the tables leaves nothing that could be unlocked
    // there.
    EXPECT_EQ(rooms[1]->RoomIndex(), 5);
    ReceiveTables(R"({"buildings": {"12": null, "13": null, "14": null}})");
    rooms[1]->OnRoomClicked();
    player.Settle();
    EXPECT_FALSE(HomeCamera().IsFocused());
    EXPECT_FALSE(player.Sees("Go")) << "no room is left to unlock";

    // The flag must stop both ways of changing floor. A pull of -14 would otherwise be more than
    // enough.
    Floors().layersDisabled = true;
    Floors().GoDownOneLayer();
    Overscroll(-14);
    LetGo();
    EXPECT_EQ(Floors().CurrentLayer(), 2);
}

TEST_F(HomeSceneTest, APeekIsRolledBackUnlessItGoesFarEnough) {
    AddBedrooms(1);
    // A peek brings in the rooms of the next floor, so being at rest also means that none of them
    // is left behind.
    const auto expectMainFloorAtRest = [] {
        EXPECT_EQ(Floors().CurrentLayer(), 0);
        EXPECT_EQ(FacadeHeight(), 0);
        EXPECT_FALSE(Floors().GetComponentInChildren<RoomyRoomController>());
    };
    Overscroll(2.9f);
    EXPECT_GT(FacadeHeight(), 0);
    LetGo();
    expectMainFloorAtRest();

    Overscroll(8);
    // Already at the bottom, this call ends the peek at once, before a frame has run. The drag is
    // still held, so the peek comes back in the next frames and letting go completes it.
    Floors().GoDownOneLayer();
    expectMainFloorAtRest();
    RunFrames(3);
    LetGo();
    EXPECT_EQ(Floors().CurrentLayer(), 1);
    EXPECT_FLOAT_EQ(FacadeHeight(), 1);

    Overscroll(-7.1f);
    LetGo();
    expectMainFloorAtRest();
    // The direction of the pull doesn't make the progress negative. Even a pull of 100 stops at
    // 0.8, short of a full change.
    EXPECT_FLOAT_EQ(Floors().GetPeekProgress(-10), 0.5f);
    EXPECT_FLOAT_EQ(Floors().GetPeekProgress(100), 0.8f);
}

TEST_F(HomeSceneTest, AnOverscrollTooSmallToSpringBackFromLeavesNoPeek) {
    AddBedrooms(1);
    // So small a pull may end without any movement back. If the peek stayed open, the Study would
    // no longer take touches.
    Overscroll(0.01f);
    LetGo();
    EXPECT_TRUE(Room("Study").GetComponent<CameraTouchHandler>()->IsEnabled());
}

TEST_F(HomeSceneTest, NoRoomKeepsOrTakesTheFocusOnAFloorThatIsLeft) {
    AddBedrooms(1);
    MainRoomController& room = Room("Living Room");
    room.OnRoomClicked();
    room.OnFurnitureSlotSelected("living_room_lamp", /*isEquipped=*/true);
    player.Settle();
    Floors().GoUpOneLayer();
    RunFrames(5);
    // The slot reports that it is hidden while the floor is changing. Normally the room would take
    // the camera back at this point, but its floor is being left.
    room.OnFurnitureSlotHidden();
    RunSeconds(1);
    EXPECT_EQ(Floors().CurrentLayer(), 1);
    EXPECT_FALSE(HomeCamera().IsFocused());
    EXPECT_EQ(room.Node().LocalScale(), Vector3::One());

    bool hasArrived = false;
    Floors().GoDownOneLayer();
    RunFrames(5);
    // The click comes while the floor is still on its way down. It must take effect all the same,
    // and the smaller Study shows that the Living Room has the focus.
    room.OnRoomClickedWithCallback([&] { hasArrived = true; });
    RunSeconds(1);
    EXPECT_TRUE(hasArrived);
    EXPECT_LT(Room("Study").Node().LocalScale().x, 1);
    // Giving up the focus right after the arrival must also keep the room's overlay from opening
    // late.
    Floors().ReleaseFocus();
    player.Settle();
    EXPECT_FALSE(player.SeesView("Home/MainRoomOverlay"));
}

TEST_F(HomeSceneTest, ARoomOpensItsScreenAndLendsTheCameraToASlot) {
    const auto raiseEvent = [&](const std::string& event, const Value& data) {
        // Forcing the difference makes observers hear the event even if the same data is already
        // stored.
        ObserverStore::Instance().SetObservableData(event, data, /*forceDiff=*/true);
        player.Settle();
    };
    int shown = 0;
    raiseEvent(HomeEvent::GetShowRoomEventName(1),
               New<HomeEvent::ShowRoomEventData>(/*showRoomUpgrade=*/true, [&] { ++shown; }));
    EXPECT_TRUE(player.SeesView("Home/RoomUpgradePopup"));
    EXPECT_EQ(shown, 1);
    EXPECT_LT(Room("Study").Node().LocalScale().x, 1);

    // The room has no such slot, so the event must leave its open popup alone. The real slot below
    // closes the popup and keeps the camera.
    raiseEvent(HomeEvent::GetSelectFurnitureSlotEventName(1),
               New<HomeEvent::SelectFurnitureSlotEventData>("nowhere", true));
    EXPECT_TRUE(player.SeesView("Home/RoomUpgradePopup"));
    raiseEvent(HomeEvent::GetSelectFurnitureSlotEventName(1),
               New<HomeEvent::SelectFurnitureSlotEventData>("living_room_lamp", true));
    EXPECT_FALSE(player.SeesView("Home/RoomUpgradePopup"));
    EXPECT_TRUE(HomeCamera().IsFocused());
    EXPECT_LT(Room("Study").Node().LocalScale().x, 1);

    raiseEvent(HomeEvent::GetHideFurnitureSlotEventName(1), {});
    EXPECT_TRUE(player.SeesView("Home/MainRoomOverlay")) << "the upgrade was asked for only once";

    // The Study is still at level 0, so a click leads straight to its upgrade popup and not to the
    // overlay.
    Room("Study").OnRoomClicked();
    player.Settle();
    EXPECT_TRUE(player.SeesView("Home/RoomUpgradePopup"));
    EXPECT_FALSE(player.SeesView("Home/MainRoomOverlay"));
    EXPECT_TRUE(HomeCamera().IsFocused());

    HomeCamera().ReleaseCameraTarget();
    player.Settle();
    const Vector3 middle = HomeCamera().GetTargetPosition(BaseCameraController::ScreenCenter());
    EXPECT_LT(middle.Magnitude(), 1e-3) << "the whole house is seen again, wherever the room was";
    EXPECT_EQ(Room("Living Room").Node().LocalScale(), Vector3::One());
    EXPECT_FALSE(ViewManager::Instance().HasBlockingViews());
}

TEST_F(HomeSceneTest, ARoomLetsGoOfTheCameraWhenItsScreenCloses) {
    const ViewLayerPair& upgrade = PelloryViewConstants::Instance().viewRoomUpgradePopup;
    const auto showUpgrade = [] {
        const auto eventData = New<HomeEvent::ShowRoomEventData>(/*showRoomUpgrade=*/true, /*onShowRoom=*/nullptr);
        ObserverStore::Instance().SetObservableData(HomeEvent::GetShowRoomEventName(1), eventData, /*forceDiff=*/true);
    };
    // Here the popup is already open when the event asks for it. One press of back must still
    // close everything, so a second popup must not be stacked on the first.
    const auto showUpgradeWhileOpen = [&] {
        ViewManager::Instance().PresentView(upgrade, {1});
        player.Settle();
        showUpgrade();
    };
    const std::function<void()> waysToOpenAScreen[] = {[] { Room("Living Room").OnRoomClicked(); }, showUpgrade,
                                                       showUpgradeWhileOpen};
    for (const std::function<void()>& openScreen : waysToOpenAScreen) {
        openScreen();
        player.Settle();
        EXPECT_TRUE(HomeCamera().IsFocused());
        player.PressBack();
        EXPECT_FALSE(HomeCamera().IsFocused());
        EXPECT_FALSE(ViewManager::Instance().HasBlockingViews());
    }
}

TEST_F(HomeSceneTest, ASlotKeepsTheCameraFromAnOverlayThatWasStillLoading) {
    // The slot is chosen at a different frame of the overlay's loading each time, from 0 to 11, so
    // that an overlay finishing at any of these moments is caught taking the camera.
    for (int frames = 0; frames < 12; ++frames) {
        MainRoomController& room = Room("Living Room");
        room.OnRoomClicked();
        RunFrames(frames);
        room.OnFurnitureSlotSelected("living_room_lamp", /*isEquipped=*/true);
        player.Settle();
        EXPECT_TRUE(HomeCamera().IsFocused()) << frames;
        // Undoes the selection and the focus, so that each round starts from the whole house.
        room.AbandonFurnitureSlot();
        HomeCamera().ReleaseCameraTarget();
        player.Settle();
    }
}

TEST_F(HomeSceneTest, TheDustOfAConstructionOutlastsAChangeOfFloor) {
    AddBedrooms(1);
    const Handle<ParticleSystem> dust = [] {
        // Inactive nodes are searched too, because no construction has started the dust yet. The
        // looping system is the one that should run for as long as the work does.
        for (const Handle<ParticleSystem>& each :
             Room("Study").Node().GetComponentsInChildren<ParticleSystem>(Inactive::Include)) {
            if (each->loop)
                return each;
        }
        return Handle<ParticleSystem>();
    }();
    Room("Study").GetComponent<MainRoomPopulator>()->OnConstructionTimerStarted.Invoke();
    RunSeconds(1);
    EXPECT_TRUE(dust->IsPlaying());
    Floors().GoUpOneLayer();
    RunSeconds(1);
    EXPECT_FALSE(dust->IsPlaying());
    Floors().GoDownOneLayer();
    RunSeconds(1);
    EXPECT_TRUE(dust->IsPlaying());
}

TEST_F(HomeSceneTest, ARenovationEndsWhateverTheServerSays) {
    AddBedrooms(1);
    MainRoomPopulator& populator = *Room("Study").GetComponent<MainRoomPopulator>();
    const Handle<Renderer> crates = PiecesIn(*Room("Study").GetFurnitureSlotController("study_desk")).at(0);
    // Changing floor has to come last, since it leaves the Study behind and nothing in the loop
    // goes back down.
    const std::function<void()> waysToEnd[] = {[&] { populator.OnRenovationFailed.Invoke(); },
                                               [&] { populator.OnUpgradeCompleted.Invoke(); },
                                               [&] { Floors().GoUpOneLayer(); }};
    for (const auto& endRenovation : waysToEnd) {
        bool hasEnded = false;
        populator.OnRenovationStarted.Invoke([&] { hasEnded = true; });
        RunSeconds(2);
        EXPECT_FALSE(hasEnded);
        EXPECT_EQ(Alpha(crates), 0);
        endRenovation();
        RunSeconds(1.5);
        EXPECT_TRUE(hasEnded);
        // None of the endings brings a new level, so the crates that faded out for the renovation
        // have to return.
        EXPECT_EQ(Alpha(crates), 1) << "nothing has taken their place";
    }
}

TEST_F(HomeSceneTest, OnceSelectedASlotShowsANewPieceOnlyAfterTheOldHasGone) {
    FurnitureSlotController& slot = *Room("Living Room").GetFurnitureSlotController("living_room_seat");
    // Asks for a piece and returns the one that is showing three frames later, which can still be
    // the old one. There must be exactly one at that moment.
    const auto placePiece = [&](std::string_view piece) {
        slot.GetComponent<WidgetModel>()->SetItem("slot_prefab", Format("standee:Furniture/{0}", piece));
        RunFrames(3);
        EXPECT_EQ(PiecesIn(slot).size(), 1u);
        return PiecesIn(slot).at(0);
    };
    const Handle<Renderer> first = placePiece("SaggingSofa");
    EXPECT_EQ(Alpha(first), 1);
    EXPECT_EQ(first->SortingOrder(), 40);

    slot.Select(/*showHighlight=*/false);
    // Once the slot is selected, the old piece fades out before another comes in. The Velvet Sofa
    // is asked for during that fade and takes the Bookcase's turn, so the Bookcase must leave
    // nothing behind, not even a hidden node.
    EXPECT_EQ(placePiece("Bookcase"), first);
    EXPECT_LT(Alpha(first), 1);
    placePiece("VelvetSofa");
    EXPECT_FALSE(first);
    RunSeconds(1);
    const auto pieces =
        slot.GetComponentInChildren<PrefabWidget>()->Node().GetComponentsInChildren<SpriteRenderer>(Inactive::Include);
    ASSERT_EQ(pieces.size(), 1u);
    EXPECT_EQ(pieces[0]->GetSprite(), Assets::Get<Sprite>("Furniture/VelvetSofa"));
    EXPECT_EQ(Alpha(pieces[0]), 1);
    slot.GetComponent<WidgetModel>()->SetItem("slot_prefab_enabled", false);
    RunFrames(3);
    EXPECT_FALSE(pieces[0]->IsActiveAndEnabled()) << "it was taken out, and the slot has no model for that";
}

TEST_F(HomeSceneTest, OnlyARiseOfTheLivingRoomIsReported) {
    struct Levels : BaseMetricsDelegate {
        void LogLevelUp(int level, const MetricParameters&) override { reported.push_back(level); }
        std::vector<int> reported;
    };
    const Ref<Levels> levels = New<Levels>();
    // The delegate is shared by the whole program, so the previous one is put back before the
    // check.
    const auto previousDelegate = std::exchange(SharedMetricsManager::del, levels);
    // The Living Room starts at level 1. The rise to 2 counts, while its repeat, the Study's rise
    // and the fall back to 1 don't; the step from 1 to 3 is reported once, as 3.
    for (const auto& [land, level] : {std::pair{1, 2}, {1, 2}, {3, 1}, {1, 1}, {1, 3}})
        Receive(Format(R"({{"user_lands": {{"{0}": {{"land_id": {0}, "building_id": {0}, "building_level": {1}}}}}}})",
                       land, level));
    SharedMetricsManager::del = previousDelegate;
    EXPECT_THAT(levels->reported, testing::ElementsAre(2, 3));
}

TEST_F(HomeSceneTest, TheLoaderPlacesABuildingOnEachLandThatHasAView) {
    ReceiveTables(R"({"buildings": {"1": {"id": 1, "type": 100, "stats": {"1": {"asset_name": "Building"}}}}})");
    WriteData("views/building.xml", R"(<Node name="Building"><FurnitureController/></Node>)");
    WriteData("views/lands.xml", R"(<Node>
        <HomeLoader><defaultUserLandViews>
          <View landId="1" landObject="@first"/><View landId="1" landObject="@second"/>
        </defaultUserLandViews></HomeLoader>
        <Node id="first"><LandController/></Node>
        <Node id="second"><QuadRenderer/><LandController defaultLandRenderers="@self"/></Node></Node>)");
    const Handle<SceneNode> lands = Assets::Instantiate("Lands");
    RunFrames(3);
    // Of two views for land 1 the later one wins: the first stays empty, and the building goes to
    // the second, whose default renderer is switched off. Land 3 has no view here, which is logged
    // without stopping the loader.
    EXPECT_EQ(lands->Child(0).ChildCount(), 0);
    EXPECT_TRUE(lands->Child(1).Find("Building"));
    EXPECT_FALSE(lands->Child(1).GetComponent<Renderer>()->IsEnabled());
    EXPECT_THAT(log.TakeErrors(), testing::ElementsAre(testing::HasSubstr("Duplicate land key in HomeLoader: 1"),
                                                       testing::HasSubstr("Missing land view on client: 3")));
}

} // namespace
} // namespace Pellory
