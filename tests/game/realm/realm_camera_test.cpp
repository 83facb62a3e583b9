/*
 * Checks how the realm camera pans, glides, zooms and focuses on targets, and which events it
 * raises on the way. SetUp builds a rig, and the tests drive its controller directly. A drag shows
 * its effect in the frames played afterwards, so most tests act, run frames and then compare
 * positions, tiles or counted events. Ten world units make one tile: 605 lies in tile 60.
 */
#include "engine/assets/assets.h"
#include "engine/camera/camera.h"
#include "engine/render/screen.h"
#include "game/core/stores/preference_store.h"
#include "game/realm/model/realm_utility.h"
#include "game/realm/scene/realm_camera_controller.h"
#include "tests/game/realm/realm_fixture.h"

#include <gmock/gmock.h>

namespace Pellory {
namespace {

using testing::ElementsAre;

/// The map has 1,000 by 1,000 units.
class RealmCameraTest : public RealmTest {
protected:
    void SetUp() override {
        RealmTest::SetUp();
        // The minimap test depends on this shape, since the width of its view follows from 450 by
        // 800.
        Screen::SetSize({450, 800});
        WriteData("views/rig.xml", R"(<Node>
          <Node id="ground" position="500 0 500"/>
          <Node><Camera fieldOfView="40"/><RealmCameraController><constraints ground="@ground"/></RealmCameraController></Node>
        </Node>)");
        camera = Assets::Instantiate("Rig")->GetComponentInChildren<RealmCameraController>();
        RunFrames();
    }

    Vector3 Position() const { return camera->CameraTransform().Position(); }
    float PositionZ() const { return Position().z; }

    /// Drags the map as if to move the camera by `units`.
    void Drag(Vector3 units) {
        // Both screen points are taken from the camera as it stands before the pan. The finger
        // grabs the ground at middle + units and pulls it to middle, so the camera moves by units.
        const Vector3 middle = RealmUtility::GetTileCenterPosition(camera->CurrentCenter());
        const auto toScreen = [&](Vector3 place) { return camera->cameraComponent->WorldToScreenPoint(place).XY(); };
        camera->Pan(toScreen(middle + units), toScreen(middle));
    }

    void Fling(Vector3 units) {
        Drag(units);
        camera->OnPanEnd({});
    }

    Handle<RealmCameraController> camera;
};

TEST_F(RealmCameraTest, GlidesOnAfterAPan) {
    EXPECT_EQ(camera->CurrentCenter(), (RealmCoordinate{50, 50})) << "without a city it begins over the ground's node";
    const auto moveInOneFrame = [&] {
        const float before = PositionZ();
        RunFrames();
        return PositionZ() - before;
    };
    // Each frame moves 0.9 times as far as the one before: 30, 27, 24.3. Such a series adds up to
    // nearly 300 units.
    Drag({0, 0, 30});
    EXPECT_FALSE(camera->IsStoppingWithin(200));
    EXPECT_NEAR(moveInOneFrame(), 30, 0.05);
    EXPECT_NEAR(moveInOneFrame(), 27, 0.05);
    EXPECT_NEAR(moveInOneFrame(), 24.3f, 0.05);

    const RealmCoordinate end = camera->CenterAfterGlide();
    int announced = 0;
    // Counting starts after three frames and 81.3 units. Some 218 units are left of the 300, about
    // 21 tiles, which is well above the 15 asked for.
    camera->OnRealmRangeChanged.Add([&] { ++announced; });
    RunFrames(120);
    EXPECT_TRUE(camera->IsStoppingWithin(0));
    EXPECT_EQ(camera->CurrentCenter(), end);
    EXPECT_GT(announced, 15) << "once for each tile, and once more at the end";
}

TEST_F(RealmCameraTest, StaysUnderAFingerThatRests) {
    const float before = PositionZ();
    camera->Pan({}, {}); // The finger touches the screen.
    Drag({0, 0, 30});
    RunFrames(4);
    // Only the drag itself has moved the camera. A free glide would have covered 30 + 27 + 24.3 +
    // 21.9, about 103 units, in these four frames.
    EXPECT_NEAR(PositionZ() - before, 30, 0.05);
    camera->OnPanEnd({});
    RunFrames();
    EXPECT_GT(PositionZ() - before, 45) << "lifted soon after the movement, the finger flings the map";
}

TEST_F(RealmCameraTest, TheEdgeOfTheMapEndsAGlideAtOnce) {
    struct Case {
        RealmCoordinate start;
        Vector3 fling;
    };
    int announced = 0;
    camera->OnRealmRangeChanged.Add([&] { ++announced; });
    // Each start is about 100 units from an edge, and the fling heads for it. The glide would add
    // 90 and 81 units, so three frames are enough to get there.
    for (const Case& sample : {Case{{50, 90}, {0, 0, 100}}, Case{{50, 10}, {0, 0, -100}}, Case{{90, 50}, {100, 0, 0}},
                               Case{{10, 50}, {-100, 0, 0}}}) {
        camera->MoveCameraToTarget(sample.start, /*animated=*/false);
        Fling(sample.fling);
        RunFrames(3);
        // Forgets the events of the jump and the approach, so that only those raised at the edge
        // count.
        announced = 0;
        const Vector3 edge = Position();
        RunFrames(5);
        EXPECT_EQ(Position(), edge);
        EXPECT_TRUE(camera->IsStoppingWithin(0));
        EXPECT_LE(announced, 1);
    }
}

TEST_F(RealmCameraTest, AZoomGestureThatStopsAGlideAnnouncesThePlace) {
    Fling({0, 0, 30});
    RunFrames();
    int announced = 0;
    camera->OnRealmRangeChanged.Add([&] { ++announced; });
    // A factor of 1 leaves the zoom as it is, so the one event comes from the end of the glide.
    camera->Zoom(1);
    RunFrames();
    EXPECT_EQ(announced, 1);
}

TEST_F(RealmCameraTest, TellsWhichTilesAreInView) {
    const RealmRange range = camera->CurrentRange();
    EXPECT_TRUE(range.Contains(50, 50));
    EXPECT_EQ(camera->RenderRange(), RealmRange::Extend(range, 2, 2, 2, 2));

    // Being a reference, this also shows the range after the move at the end of the test.
    const RealmFrustumRange& visible = camera->FrustumRange();
    EXPECT_TRUE(visible.Contains({50, 50}));
    EXPECT_FALSE(visible.Contains(range.BottomLeft())) << "the view widens with the distance";
    for (const int index : visible)
        EXPECT_TRUE(RealmRange::Extend(range, 1, 1, 1, 1)
                        .Contains(RealmCoordinate::CoordinatesFromIndex(index).x,
                                  RealmCoordinate::CoordinatesFromIndex(index).y));
    int changes = 0;
    camera->OnRealmFrustumChanged.Add([&] { ++changes; });
    RunFrames(3);
    EXPECT_EQ(changes, 0);
    // The jump changes the view once, and the frames after it must not report the same view again.
    camera->MoveCameraToTarget({60, 60}, /*animated=*/false);
    RunFrames(3);
    EXPECT_EQ(changes, 1);
    EXPECT_TRUE(visible.Contains({60, 60}));
}

TEST_F(RealmCameraTest, TakesATargetAndLetsItGoWhenThePlayerPans) {
    std::vector<std::string> journal;
    // The callback copies the pointer what, because the parameter is gone by the time the camera
    // calls back.
    const auto note = [&](const char* what) { return Callback<>([&journal, what] { journal.emplace_back(what); }); };
    const auto target = [&](bool animated) {
        return New<CameraFocusTarget>(Vector3{605, 0, 605}, Vector2{0.5f, 0.5f}, 1.0f, animated,
                                      CameraFocusCallbacks{note("will"), note("did"), note("leaves"), note("left")});
    };
    camera->SetCameraTarget(target(/*animated=*/true), /*focus=*/true);
    RunSeconds(0.1f);
    EXPECT_THAT(journal, ElementsAre("will"));
    RunSeconds(0.4f);
    EXPECT_THAT(journal, ElementsAre("will", "did"));
    EXPECT_EQ(camera->CurrentCenter(), (RealmCoordinate{60, 60}));

    bool moved = false;
    camera->TranslateToPosition(/*position=*/{}, {0.5f, 0.5f}, /*animated=*/false, /*onWillTranslate=*/{},
                                [&] { moved = true; });
    EXPECT_FALSE(moved) << "a target keeps the camera";
    // Both points are the same: a touch without any movement already releases the target.
    camera->Pan({200, 300}, {200, 300});
    EXPECT_THAT(journal, ElementsAre("will", "did", "leaves", "left"));

    journal.clear();
    camera->SetCameraTarget(target(/*animated=*/false), /*focus=*/true);
    EXPECT_THAT(journal, ElementsAre("will", "did", "did")) << "before the camera moves, and after";
    // Released before the journal is cleared, so that its two farewell notes stay out of the next
    // check.
    camera->ReleaseCameraTarget();

    journal.clear();
    camera->SetCameraTarget(target(/*animated=*/true), /*focus=*/true);
    RunSeconds(0.1f);
    camera->Pan({200, 300}, {200, 310});
    // Long enough for the animation to have arrived, had the pan not ended it.
    RunSeconds(0.5f);
    EXPECT_THAT(journal, ElementsAre("will", "leaves", "left")) << "dragged away before it arrived";
    EXPECT_FALSE(camera->IsAnimating());
}

TEST_F(RealmCameraTest, TheMinimapKeepsItsZoom) {
    camera->Zoom(2);
    EXPECT_FALSE(camera->cameraComponent->IsOrthographic());

    int switches = 0;
    // Counts the switches reported as animated. The three seconds let one change end before the
    // next begins.
    const auto changeMode = [&](RealmDisplayMode mode) {
        camera->ChangeRealmDisplayMode(mode, /*animated=*/true, /*targetPosition=*/{},
                                       [&](bool animated) { switches += animated; });
        RunSeconds(3);
    };
    changeMode(RealmDisplayMode::MINIMAP);
    const auto [minimum, maximum] = camera->GetOrthoSizeBounds();
    EXPECT_THAT((std::vector{minimum, maximum}), ElementsAre(400, 1200));
    EXPECT_TRUE(camera->cameraComponent->IsOrthographic());
    EXPECT_EQ(camera->GetOrthographicSize(), maximum) << "at first the widest";
    // Size 1200 is half the height of the view, so its width is 2400 * 450 / 800 = 1350 units
    // against the map's 1000.
    EXPECT_NEAR(camera->CameraTransform().Position().x, 500, 1)
        << "a map that is narrower than the view is in its middle";
    EXPECT_NEAR(camera->GetTilt(), 90, 0.01);

    // Zoom divides the size: 1200 / 2 = 600, then 600 / 10 = 60 is held at the minimum of 400, and
    // 400 / 0.5 gives 800.
    camera->Zoom(2);
    EXPECT_EQ(camera->GetOrthographicSize(), 600);
    camera->Zoom(10);
    EXPECT_EQ(camera->GetOrthographicSize(), minimum);
    camera->Zoom(0.5f);
    changeMode(RealmDisplayMode::DEFAULT);
    EXPECT_FALSE(camera->cameraComponent->IsOrthographic());
    EXPECT_NEAR(camera->GetTilt(), 50, 0.01);
    // Size 800, halfway between 400 and 1200, is stored as 0.5 and turns back into 800 when the
    // minimap returns.
    EXPECT_EQ(PreferenceStore::Instance().MinimapZoomRatio(), 0.5f);
    changeMode(RealmDisplayMode::MINIMAP);
    EXPECT_EQ(camera->GetOrthographicSize(), 800);
    EXPECT_EQ(switches, 3);
    // One below the minimum of 400: a size outside the bounds gives -1, not a ratio.
    EXPECT_EQ(camera->ConvertOrthoSizeToZoomRatio(399), -1);

    Tween closing = camera->ChangeRealmDisplayMode(RealmDisplayMode::DEFAULT, /*animated=*/true, /*targetPosition=*/{},
                                                   [](bool) {});
    RunSeconds(0.25f);
    // Stops the change while the size is between two modes. That passing size must not replace the
    // stored ratio when the next change to DEFAULT runs to its end.
    closing.Kill();
    EXPECT_LT(camera->GetOrthographicSize(), 800);
    changeMode(RealmDisplayMode::DEFAULT);
    changeMode(RealmDisplayMode::MINIMAP);
    EXPECT_EQ(camera->GetOrthographicSize(), 800) << "also after the change was cut short";
}

} // namespace
} // namespace Pellory
