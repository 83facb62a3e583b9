/*
 * The tests move the target of one pooled edge pointer and read back the pointer's position, arrow
 * angle, icon width and tap state. The fixture makes a world unit as large as a canvas unit, so
 * each expected position is plain arithmetic on the canvas size. Data goes from PointTo to the
 * pointer, which combines the target, the free area's outlines and the look it was given. The
 * camera is static on the pointer type and is set before the pool spawns anything.
 */
#include "engine/assets/assets.h"
#include "engine/camera/camera.h"
#include "engine/canvas/canvas_group.h"
#include "engine/canvas/rect_transform.h"
#include "engine/data/type_registry.h"
#include "foundation/pools/base_object_pool.h"
#include "game/realm/scene/pointers/location_pointer.h"
#include "game/realm/scene/pointers/location_pointer_manager.h"
#include "tests/game/harness/game_fixture.h"
#include "ui/camera/base_camera_controller.h"

namespace Pellory {
namespace {

/// A camera that shows one unit of the world as one unit of the screen. The world's origin is in the middle of the
/// screen.
struct StillCamera : BaseCameraController, ICameraEventController {
    void Pan(Vector2, Vector2) override {}
    void OnPanEnd(Vector2) override {}
    void Zoom(float) override {}
    void OnZoomComplete(float, bool) override {}
    Event<>& OnPositionChanged() override { return moved; }
    Event<>& OnFieldOfViewChanged() override { return zoomed; }

    Event<> moved;
    Event<> zoomed;
};

// The pool builds this type from its template, so a test has no instance to hand the camera to
// beforehand. That is why the camera is static while the target belongs to the instance.
struct TestPointer : LocationPointer {
    static inline Handle<StillCamera> camera;

    static void Describe(Fields<TestPointer>& fields) { fields.Inherit<LocationPointer>(); }

    Handle<BaseCameraController> FindCamera() const override { return camera; }
    Vector3 GetTargetWorldPosition() const override { return target; }
    void OnClick() override {}

    Vector3 target;
};

// Tests add outlines to this area while the pointer is in use. The curve starts and ends at 1, so
// perspective doesn't change the expected offsets.
struct FreeArea : Object, ILocationPointerManager {
    const UIPolygon& UIPoly() const override { return outlines; }
    const AnimationCurve& PerspectiveCurve() const override { return curve; }

    UIPolygon outlines;
    AnimationCurve curve = AnimationCurve::Linear(0, 1, 1, 1);
};

class ScreenEdgePointer : public GameTest {
protected:
    void SetUp() override {
        GameTest::SetUp();
        // The registration comes before the pool is instantiated, because both views refer to the
        // type by its name.
        TypeRegistry::Instance().Add<TestPointer>();
        WriteData("views/test_pointer.xml", R"(<EdgePointer of="TestPointer"/>)");
        WriteData("views/test_pool.xml", R"(<Node layer="UI"><Canvas/><CanvasScaler/>
            <PointerPool template="TestPointer"/></Node>)");
        const Handle<SceneNode> cameraNode = SceneNode::Create("Camera");
        const Handle<Camera> camera = cameraNode->AddComponent<Camera>();
        camera->SetOrthographic(true);
        TestPointer::camera = cameraNode->AddComponent<StillCamera>();
        TestPointer::camera->cameraComponent = camera;

        const Handle<SceneNode> canvas = Assets::Instantiate("TestPool");
        const Handle<BaseObjectPool> pool = canvas->GetComponentInChildren<BaseObjectPool>();
        size = pool->GetComponent<RectTransform>()->Size();
        // An orthographic size is half of the visible height. A canvas 1000 high gives 500, so the
        // camera shows 1000 world units on it.
        camera->SetOrthographicSize(size.y / 2);
        // The rectangle is given as x, y, width and height. It leaves a margin of 20 at the left
        // and right and of 100 at the top and bottom: a width of 1000 gives 20 to 980.
        area->outlines.AddRect({20, 100, size.x - 40, size.y - 200});
        pointer = pool->Spawn<TestPointer>();
    }

    void PointTo(Vector2 fromCenter, const LocationPointerLook& look = {}) {
        pointer->target = Vector3::FromXY(fromCenter, 10);
        pointer->UpdatePointer(*area, look);
    }
    Vector2 PointerPosition() const { return pointer->GetComponent<RectTransform>()->AnchoredPosition(); }
    float ArrowAngle() const { return pointer->Node().Find("Direction")->LocalEulerAngles().z; }
    float IconSize() const { return pointer->Node().Find("Icon")->GetComponent<RectTransform>()->Width(); }

    const Ref<FreeArea> area = New<FreeArea>();
    Vector2 size;
    Handle<TestPointer> pointer;
};

TEST_F(ScreenEdgePointer, StandsAboveItsTargetOrAtTheEdgeTowardIt) {
    const float centerX = size.x / 2;
    PointTo({50, 30});
    EXPECT_TRUE(pointer->IsOnScreen());
    // The position is measured from a corner of the canvas, hence the half sizes. The last 120 is
    // how far the pointer stands above its target with the default look.
    EXPECT_EQ(PointerPosition(), Vector2(centerX + 50, size.y / 2 + 30 + 120));
    EXPECT_NEAR(ArrowAngle(), 0, 0.01);

    PointTo({0, 3000});
    EXPECT_FALSE(pointer->IsOnScreen());
    EXPECT_NEAR(PointerPosition().x, centerX, 0.1);
    // The pointer's position stays 40 inside the outline, which itself ends 100 below the top.
    EXPECT_NEAR(PointerPosition().y, size.y - 100 - 40, 0.1);
    EXPECT_NEAR(ArrowAngle(), 180, 0.01);

    PointTo({-3000, 0});
    EXPECT_NEAR(PointerPosition().x, 20 + 40, 0.1);
    // The angle is 0 when the arrow points down and 180 when it points up, so left and right lie
    // on either side of 180.
    EXPECT_GT(ArrowAngle(), 180);
    PointTo({3000, 0});
    EXPECT_NEAR(PointerPosition().x, size.x - 20 - 40, 0.1);
    EXPECT_LT(ArrowAngle(), 180);

    // There is a button between the pointer and the edge of the screen, so the pointer stops at the button.
    area->outlines.AddRect({centerX + 200, 0, 100, size.y});
    // No new target or look is passed. The pointer must work from those of the last update and
    // read the outlines afresh.
    pointer->OnCameraViewUpdate();
    EXPECT_NEAR(PointerPosition().x, centerX + 200 - 40, 0.1);

    PointTo({3000, 0}, {.staysAboveTarget = true});
    // With this look the pointer isn't held at the edge. It follows its target off the screen, and
    // stands 54 above it instead of 120.
    EXPECT_NEAR(PointerPosition().x, centerX + 3000, 0.1);
    EXPECT_NEAR(PointerPosition().y, size.y / 2 + 54, 0.1);
}

TEST_F(ScreenEdgePointer, GoesAWhileAfterItsTargetHasComeIntoView) {
    const LocationPointerLook look{.autoHideDelay = 2};
    PointTo({3000, 0}, look);
    PointTo({0, 0}, look);
    const auto canBeTapped = [&] { return pointer->GetComponent<CanvasGroup>()->BlocksRaycasts(); };
    // Taps are refused at once, while the icon keeps its full width until the delay is over.
    EXPECT_FALSE(canBeTapped());
    RunSeconds(1.5);
    EXPECT_EQ(IconSize(), 76);
    // The pointer disappears two seconds after its target has come into view. Here the target goes out of view again
    // before that, so the pointer stays.
    PointTo({3000, 0}, look);
    EXPECT_TRUE(canBeTapped());
    // Together with the 1.5 seconds before, this goes well past the delay of 2. A countdown that
    // was still running would have shrunk the icon.
    RunSeconds(3);
    EXPECT_EQ(IconSize(), 76);
    PointTo({0, 0}, look);
    RunSeconds(3);
    EXPECT_EQ(IconSize(), 0);

    // A pointer in the pool doesn't follow the camera. When it is used again, it must look like a new one.
    pointer->Despawn();
    TestPointer::camera->moved.Invoke();
    const Handle<BaseObjectPool> pool = pointer->GetComponentInParent<BaseObjectPool>(Inactive::Include);
    // The pool hands back the same object, whose icon was left at width 0. The width of 76 below
    // therefore shows that the pointer was reset.
    EXPECT_EQ(pool->Spawn<TestPointer>(), pointer);
    PointTo({3000, 0}, look);
    EXPECT_EQ(IconSize(), 76);
}

} // namespace
} // namespace Pellory
