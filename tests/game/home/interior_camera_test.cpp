/*
 * Drives an InteriorCameraController through pans, flings, zooms, focus targets and moves of its
 * bounds, and checks where the camera ends up. SetUp builds a small rig from XML, and the tests
 * call the controller directly, except for one that drags through an InputDriver. Movement takes
 * frames, so most checks come after RunFrames or RunSeconds. The journal keeps the order in which
 * focus targets were called back.
 */
#include "engine/assets/assets.h"
#include "engine/camera/camera.h"
#include "engine/data/type_registry.h"
#include "engine/render/screen.h"
#include "game/boot/game_registration.h"
#include "game/home/scene/interior_camera_controller.h"
#include "tests/engine/data_fixture.h"
#include "tests/engine/input_driver.h"

namespace Pellory {
namespace {

using testing::ElementsAre;

// Remembers the last overscroll it was told of. Returning true from the end handler keeps the
// camera beyond its bounds instead of letting it spring back.
struct Floors : Object, IInteriorCameraControllerDelegate {
    void HandleVerticalOverscrollUpdate(float amount) override { latest = amount; }
    bool HandleVerticalOverscrollEnd(float) override { return true; }

    float latest = 0;
};

/// The camera is limited to an area of 4 by 4 units around the origin, on a vertical plane. Without zoom, one unit is
/// 40 pixels wide.
class InteriorCameraTest : public DataTest {
protected:
    void SetUp() override {
        RegisterGameTypes(TypeRegistry::Instance());
        // The orthographic size is half the visible height, so a size of 10 shows 20 units on 800
        // pixels, which gives 40 pixels per unit. A different height here would break the factor
        // in PanRight.
        Screen::SetSize({450, 800});
        WriteData("views/rig.xml", R"(<Node>
          <Node id="ground" rotation="-90 0 0"/>
          <Node>
            <Camera orthographic="true"/><BaseCameraInputController/>
            <InteriorCameraController initialTarget="@ground">
              <constraints ground="@ground" boundsSize="4 4"/>
              <settings>
                <unfocused height="50" orthographicSize="10" angle="30"/><focused height="20" orthographicSize="4" angle="45"/>
              </settings>
            </InteriorCameraController>
          </Node></Node>)");
        camera = Assets::Instantiate("Rig")->GetComponentInChildren<InteriorCameraController>();
        RunFrames();
    }

    Vector3 LookedAt() const { return camera->GetTargetPosition(BaseCameraController::ScreenCenter()); }
    float Size() const { return camera->cameraComponent->OrthographicSize(); }

    /// Drags the home so that the camera moves to the right by this many units. Outside its bounds, the camera moves
    /// less far. The finger isn't lifted.
    void PanRight(float units) {
        camera->Pan({units * 40, 0}, {});
        RunFrames();
    }

    Ref<CameraFocusTarget> Target(const std::string& name, Vector3 position) {
        // The inner lambda copies the name because the callbacks run after this function has
        // returned. A capture by reference could leave them with a dangling name.
        const auto recorder = [&](const char* event) {
            return Callback<>([=, this] { journal.push_back(name + event); });
        };
        return New<CameraFocusTarget>(position, /*screenPosition=*/Vector2{0.5f, 0.75f}, /*zoomMultiplier=*/0.5f,
                                      /*animated=*/true,
                                      CameraFocusCallbacks{recorder(" will gain"), recorder(" did gain"),
                                                           recorder(" will lose"), recorder(" did lose")});
    }

    Handle<InteriorCameraController> camera;
    std::vector<std::string> journal;
};

TEST_F(InteriorCameraTest, OverscrollSaturatesAndSpringsBack) {
    EXPECT_NEAR(camera->CameraTransform().Position().z, -50, 1e-3);
    // Of the 12 units, 2 are within the bounds and 10 are overscroll, which is damped to 4.62. The
    // next pan adds to the undamped amount: 20 units of overscroll give 7.62. Both values fit 10 *
    // tanh(overscroll / 20).
    PanRight(12);
    EXPECT_NEAR(LookedAt().x, 2 + 4.62f, 0.01);
    RunFrames(10);
    EXPECT_NEAR(LookedAt().x, 2 + 4.62f, 0.01) << "a finger at rest holds the camera still";
    PanRight(10);
    EXPECT_NEAR(LookedAt().x, 2 + 7.62f, 0.01);

    RunFrames();
    camera->OnPanEnd({});
    RunSeconds(0.1);
    EXPECT_TRUE(camera->IsAnimating());
    PanRight(0);
    const float caught = LookedAt().x;
    RunSeconds(0.5);
    EXPECT_GT(caught, 3);
    EXPECT_FLOAT_EQ(LookedAt().x, caught) << "a touch stops the return";

    camera->OnPanEnd({});
    RunSeconds(0.3);
    EXPECT_NEAR(LookedAt().x, 2, 1e-3);
    EXPECT_FALSE(camera->IsAnimating());
}

TEST_F(InteriorCameraTest, AFlingCoastsAndAZoomIsClamped) {
    // The first glide step is 0.2 * 0.9 = 0.18, and the seven steps add up to 0.18 * (1 - 0.9^7) /
    // 0.1 = 0.94. The camera stops near 1.14, inside the bound at 2, so no spring back changes the
    // result.
    PanRight(0.2f);
    camera->OnPanEnd({});
    RunSeconds(1);
    // After the pan by 0.2, the camera glides on in seven steps. Each step is 0.9 times as long as the one before. The
    // seventh is the last, because it is shorter than 0.1.
    EXPECT_NEAR(LookedAt().x, 0.2 + 1.8 * (1 - std::pow(0.9, 7)), 1e-3);

    int changes = 0;
    camera->OnFieldOfViewChanged().Add([&] { ++changes; });
    // The current size is divided by the scale and then clamped. From 10, a scale of 0.5 would
    // give 20 and stops at 15; from there 1.5 gives 10; then 2 would give 5 and stops at 7.5.
    for (const auto& [scale, size] : {std::pair{0.5f, 15.0f}, {1.5f, 10.0f}, {2.0f, 7.5f}}) {
        camera->Zoom(scale);
        RunFrames(2);
        EXPECT_FLOAT_EQ(Size(), size);
    }
    EXPECT_EQ(changes, 3);
}

TEST_F(InteriorCameraTest, AFocusFillsTheWidthButCutsNothingOffInAWideWindow) {
    // The focused size is 4 * 0.5 = 2 at a width of 450 and changes inversely with the width: 2 *
    // 450 / 360 = 2.5 and 2 * 450 / 600 = 1.5. A width of 1600 would give about 0.56, but the size
    // stays at 1.5 there.
    for (const auto& [width, size] : {std::pair{360, 2.5f}, {450, 2.0f}, {600, 1.5f}, {1600, 1.5f}}) {
        Screen::SetSize({width, 800});
        camera->SetCameraTarget(Target("room", {}), /*focus=*/true);
        RunSeconds(1);
        EXPECT_FLOAT_EQ(Size(), size) << width;
        camera->ReleaseCameraTarget();
        RunSeconds(1);
    }
}

TEST_F(InteriorCameraTest, ADelegateHearsOfVerticalOverscrollAndMayKeepIt) {
    const Ref<Floors> floors = New<Floors>();
    camera->SetDelegate(floors);
    InputDriver input([this] { RunFrames(); });
    input.Drag({200, 600}, {200, 200});
    RunSeconds(1);
    // The drag covers 400 pixels or 10 units on the screen, which the tilt of 30 degrees stretches
    // to 11.55 units on the plane. Less the bound at 2, the delegate gets 9.55, the amount before
    // damping.
    EXPECT_NEAR(floors->latest, 10 / std::cos(30 * degreesToRadians) - 2, 0.01);
    EXPECT_GT(LookedAt().y, 6);
}

TEST_F(InteriorCameraTest, ATargetIsFramedAndHearsEachStepOnce) {
    const Vector3 place{3, 1, 5};
    camera->SetCameraTarget(Target("a", place), /*focus=*/true);
    camera->Zoom(0.5f);
    RunSeconds(0.3);
    const Vector3 shown = camera->cameraComponent->WorldToViewportPoint(place);
    EXPECT_NEAR(shown.x, 0.5f, 1e-4);
    EXPECT_NEAR(shown.y, 0.75f, 1e-4);
    EXPECT_NEAR(camera->CameraTransform().Position().z, -20, 1e-3);
    EXPECT_FLOAT_EQ(Size(), 2);

    camera->SetCameraTarget(Target("b", place), /*focus=*/true);
    EXPECT_THAT(std::exchange(journal, {}),
                ElementsAre("a will gain", "a did gain", "a will lose", "a did lose", "b will gain", "b did gain"));

    camera->SetCameraTarget(Target("c", {-3, 0, 0}), /*focus=*/true);
    // Three frames are too few to arrive, so the release comes while c is still gaining the focus.
    // It is told that it did gain before it did lose, and the second release adds nothing.
    RunFrames(3);
    journal.clear();
    camera->ReleaseCameraTarget();
    camera->ReleaseCameraTarget();
    RunSeconds(0.3);
    EXPECT_THAT(journal, ElementsAre("c will lose", "c did gain", "c did lose"));
    EXPECT_FLOAT_EQ(Size(), 10) << "the zoom was ignored";
    EXPECT_NEAR(LookedAt().x, -2, 1e-3) << "it looks at what it had as its target, as far as its bounds allow";
}

TEST_F(InteriorCameraTest, MovesOfTheBoundsAndOfTheFocusDoNotCutEachOtherShort) {
    camera->SetCameraTarget(Target("a", {}), /*focus=*/true);
    RunSeconds(0.3);
    camera->TranslateCameraBoundsOnForwardAxisWithAnimation(15, {.duration = 0.5f}, /*skippedSeconds=*/0,
                                                            /*resetHorizontalOffset=*/true);
    RunSeconds(0.6);
    EXPECT_EQ(journal.back(), "a did lose");
    EXPECT_NEAR(LookedAt().y, 15, 1e-3);
    EXPECT_FLOAT_EQ(Size(), 10);

    camera->TranslateCameraBoundsOnForwardAxisWithAnimation(0, {.duration = 0.1f}, /*skippedSeconds=*/0,
                                                            /*resetHorizontalOffset=*/true);
    // This time the focus starts while the bounds are still on their way back, and it must survive
    // their move and reach its size of 2.
    camera->SetCameraTarget(Target("b", {}), /*focus=*/true);
    RunSeconds(0.3);
    EXPECT_EQ(journal.back(), "b did gain");
    EXPECT_FLOAT_EQ(Size(), 2);
}

} // namespace
} // namespace Pellory
