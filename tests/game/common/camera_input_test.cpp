/*
 * Sends simulated taps, drags and pinches through the camera input controller and checks what
 * reaches the camera and the focus targets. The fixture builds a small scene with a world camera
 * and an interface camera, and it records focus and touch callbacks in `events`. TestCamera only
 * adds up the pans and zooms it receives. The order of the recorded events is part of what the
 * tests expect.
 */
#include "engine/camera/camera.h"
#include "engine/data/type_registry.h"
#include "game/boot/game_registration.h"
#include "game/common/scenes/base_camera_input_controller.h"
#include "tests/engine/canvas_fixture.h"
#include "tests/engine/input_driver.h"
#include "ui/camera/camera_focus_target_component.h"
#include "ui/camera/camera_touch_handler.h"

namespace Pellory {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

struct TestCamera : BaseCameraController {
    void Pan(Vector2 from, Vector2 to) override { panned += to - from; }
    void OnPanEnd(Vector2) override { ++panEnds; }
    void Zoom(float scale) override { zoom *= scale; }
    // Adds 1 for a successful zoom and 0 for any other.
    void OnZoomComplete(float, bool successful) override { zoomEnds += successful; }

    Vector2 panned;
    int panEnds = 0;
    float zoom = 1;
    int zoomEnds = 0;
};

class CameraInputTest : public CanvasTest {
protected:
    CameraInputTest() {
        RegisterGameTypes(TypeRegistry::Instance());
        // Bed is at the world origin, because its offset of -2 cancels the 2 of Room. The 2D
        // collider is 2 units to the right of the interface camera, just as Covered is 2 units to
        // the right of the world camera. Both therefore appear at the same place on the screen,
        // and the interface gets the tap.
        Show(R"(<Node name="Camera" position="0 0 -10"><Camera orthographic="true"/></Node>
                <Node name="Room" position="0 2 0"><BoxCollider/><CameraFocusTargetComponent/><CameraTouchHandler/>
                  <Node name="Bed" position="0 -2 0"><BoxCollider/><ParentCameraTouchHandler/></Node>
                </Node>
                <Node name="Covered" position="2 0 0"><BoxCollider/><CameraFocusTargetComponent/></Node>
                <Node position="100 0 0">
                  <Node position="0 0 -10"><Camera orthographic="true"/><PersistentReferenceSingleton uiCamera="@self"/></Node>
                  <Node position="2 0 0"><BoxCollider2D/></Node>
                </Node>)");
        camera = NodeNamed("Camera").AddComponent<TestCamera>();
        // Set by hand, as Tap needs this camera to turn world positions into screen points.
        camera->cameraComponent = camera->GetComponent<Camera>();
        controls = NodeNamed("Camera").AddComponent<BaseCameraInputController>();

        auto& focus = Get<CameraFocusTargetComponent>("Room");
        focus.OnWillGainFocus.Add([this](auto...) { events.push_back("will gain"); });
        focus.OnDidGainFocus.Add([this](auto...) { events.push_back("did gain"); });
        focus.OnWillLoseFocus.Add([this](auto...) { events.push_back("will lose"); });
        focus.OnDidLoseFocus.Add([this](auto...) { events.push_back("did lose"); });
        Get<CameraTouchHandler>("Room").onTouch.Add([this] { events.push_back("touch"); });
    }

    // Returns the events since the last call and empties the list, so anything that happened
    // before the tap is included, too.
    std::vector<std::string> Tap(std::string_view name) {
        input.Tap(camera->cameraComponent->WorldToScreenPoint(NodeNamed(name).Position()).XY());
        return std::exchange(events, {});
    }

    InputDriver input{[this] { RunFrames(); }};
    Handle<TestCamera> camera;
    Handle<BaseCameraInputController> controls;
    std::vector<std::string> events;
};

TEST_F(CameraInputTest, ATapFocusesTouchesOrReleasesUnlessTheInterfaceIsInTheWay) {
    EXPECT_THAT(Tap("Room"), ElementsAre("will gain", "did gain", "touch"));
    // Bed passes the touch on to its parent but is no focus target itself, so the focus stays on
    // Room.
    EXPECT_THAT(Tap("Bed"), ElementsAre("touch"));
    EXPECT_THAT(Tap("Covered"), IsEmpty());
    EXPECT_THAT(camera->focusTarget->FocusPosition(), IsNear(Vector3{0, 2, 0}));

    controls->releaseOnTap = true;
    EXPECT_THAT(Tap("Room"), ElementsAre("will lose", "did lose"));
    Get<CameraTouchHandler>("Room").SetEnabled(false);
    Get<CameraFocusTargetComponent>("Room").focusOnPoint = true;
    EXPECT_THAT(Tap("Room"), ElementsAre("will gain", "did gain"));
    // The collider reaches from z = -0.5 to 0.5, and the tap hits its front. With focusOnPoint,
    // that point replaces the centre of the room.
    EXPECT_THAT(camera->focusTarget->FocusPosition(), IsNear(Vector3{0, 2, -0.5f}));
    EXPECT_THAT(Tap("Bed"), ElementsAre("will lose", "did lose"));
    // The focus is already released and the touch handler is off, so nothing is left to report.
    EXPECT_THAT(Tap("Bed"), IsEmpty());
}

TEST_F(CameraInputTest, AnAnimatingCameraDropsTapsAndKeepsItsTarget) {
    Get<CameraFocusTargetComponent>("Room").isStaticPosition = false;
    Tap("Room");
    std::vector<bool> seen;
    camera->animatingObservable.Observe([&](bool) { seen.push_back(camera->IsAnimating()); });
    camera->SetIsAnimating(true);
    camera->SetIsAnimating(true);
    // There is one entry, because setting the same value again is silent. It is false, because
    // observers are called before IsAnimating() changes.
    EXPECT_THAT(seen, ElementsAre(false));

    camera->ReleaseCameraTarget();
    // This event comes from the release above, not from the tap, which is dropped. "did lose" is
    // still due while the camera animates, so the target stays and its position follows the moved
    // room.
    EXPECT_THAT(Tap("Room"), ElementsAre("will lose"));
    NodeNamed("Room").SetPosition({1, 1, 0});
    EXPECT_THAT(camera->focusTarget->FocusPosition(), IsNear(Vector3{1, 1, 0}));
}

TEST_F(CameraInputTest, DragsPanAndPinchesZoomOnlyWhileItIsEnabled) {
    input.Drag({100, 100}, {300, 150});
    EXPECT_THAT(camera->panned, IsNear(Vector2{200, 50}));
    EXPECT_EQ(camera->panEnds, 1);
    input.Pinch({375, 300}, 100, 500);
    EXPECT_GT(camera->zoom, 1);
    EXPECT_EQ(camera->zoomEnds, 1);

    controls->SetEnabled(false);
    EXPECT_THAT(Tap("Room"), IsEmpty());
}

} // namespace
} // namespace Pellory
