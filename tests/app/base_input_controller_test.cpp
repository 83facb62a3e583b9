/*
 * Checks how presses, moves and keys become taps, swipes, pinches and back actions.
 * `GestureRecorder` overrides the gesture hooks to note their x coordinates, and `InputDriver`
 * plays the input and runs frames through the callback it is given. The tests compare the order of
 * the notes as well as their content.
 */
#include "app/input/base_input_controller.h"
#include "engine/camera/camera.h"
#include "engine/physics/collider.h"
#include "runtime/format.h"
#include "tests/engine/engine_fixture.h"
#include "tests/engine/input_driver.h"

namespace Nuvo {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class GestureRecorder : public BaseInputController {
public:
    // Empties the list, so that the next check sees only newer gestures.
    std::vector<std::string> Take() { return std::exchange(heard, {}); }
    using BaseInputController::inputBlocked;

private:
    void OnPinchBegin(Vector2 delta) override { heard.push_back(Format("pinch {0}", delta.x)); }
    void OnPinch(Vector2 from, Vector2 to) override { heard.push_back(Format("pinch {0}-{1}", from.x, to.x)); }
    void OnPinchRelease(Vector2 delta) override { heard.push_back(Format("unpinch {0}", delta.x)); }
    void OnTouchDown(Vector2 at) override { heard.push_back(Format("down {0}", at.x)); }
    void OnTap(Vector2 at) override { heard.push_back(Format("tap {0}", at.x)); }
    void OnSwipe(Vector2 from, Vector2 to) override { heard.push_back(Format("swipe {0}-{1}", from.x, to.x)); }
    void OnSwipeRelease(Vector2 at) override { heard.push_back(Format("release {0}", at.x)); }
    void OnBack(bool blocked) override { heard.push_back(blocked ? "blocked back" : "back"); }

    std::vector<std::string> heard;
};

class InputController : public EngineTest {
protected:
    const Handle<GestureRecorder> recorder = SceneNode::Create("Input")->AddComponent<GestureRecorder>();
    InputDriver input{[this] { RunFrames(); }};
};

TEST_F(InputController, OnlyAShortStillPressIsATap) {
    input.Press({100, 0});
    // A slip of 5 units still counts as still, and the tap is reported where the press began, at
    // 100.
    input.Release({105, 0});
    EXPECT_THAT(recorder->Take(), ElementsAre("down 100", "tap 100"));

    input.Press({100, 0});
    // After 0.4 seconds the press is too long for a tap, so nothing follows its "down".
    RunSeconds(0.4);
    input.Release({100, 0});
    EXPECT_THAT(recorder->Take(), ElementsAre("down 100"));
}

TEST_F(InputController, ASecondFingerTurnsASwipeIntoAPinch) {
    input.Press({100, 0}, 0);
    input.MoveTo({110, 0}, 0);
    // The fingers are now at 110 and 210, hence "pinch 100", and the swipe is released. The move
    // to 260 widens the distance from 100 to 150.
    input.Press({210, 0}, 1);
    input.MoveTo({260, 0}, 1);
    // Blocking ends the pinch although no finger is lifted. The key is still reported, but marked
    // as blocked.
    recorder->inputBlocked = true;
    input.PressKey(Key::Escape);
    EXPECT_THAT(recorder->Take(), ElementsAre("down 100", "swipe 100-110", "pinch 100", "release 110", "pinch 100-150",
                                              "unpinch 150", "blocked back"));
}

TEST_F(InputController, APressOnTheInterfaceIsNoGesture) {
    recorder->uiCamera = SceneNode::Create("Camera")->AddComponent<Camera>();
    SceneNode::Create("Panel")->AddComponent<BoxCollider2D>()->size = {1000, 1000};
    // The press hits the panel's collider in front of the interface camera, so not even a "down"
    // is recorded.
    input.Tap({375, 667});
    EXPECT_THAT(recorder->Take(), IsEmpty());
}

} // namespace
} // namespace Nuvo
