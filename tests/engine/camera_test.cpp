/*
 * Checks camera conversions between world and screen, the area that stacked cameras draw to, and
 * ray hits on boxes and planes.
 */
#include "engine/camera/camera.h"
#include "engine/render/render_texture.h"
#include "tests/engine/canvas_fixture.h"

namespace Engine {
namespace {

using CameraTest = CanvasTest;

TEST_F(CameraTest, ConvertsBetweenWorldViewportAndScreen) {
    Show(R"(<Node name="eye" position="0 10 0" rotation="90 0 0" scale="3"><Camera fieldOfView="90" near="1"/></Node>
            <Node name="flat" position="0 0 -10"><Camera orthographic="true" viewport="0 0 1 0.5"/></Node>)");
    const struct {
        const char* camera;
        Vector3 world, screen;
    } cases[] = {
        {"eye", {0, 0, 0}, {375, 667, 10}},
        {"eye", {0, 0, 10}, {375, 1334, 10}},
        {"eye", {1, 5, 0}, {508.4f, 667, 5}},
        {"flat", {1, 5, 20}, {441.7f, 667, 30}},
    };
    for (const auto& [name, world, screen] : cases) {
        const Camera& camera = Get<Camera>(name);
        EXPECT_THAT(camera.WorldToScreenPoint(world), IsNear(screen));
        EXPECT_THAT(camera.ScreenToWorldPoint(screen), IsNear(world));

        const Ray ray = camera.ScreenPointToRay(screen.XY());
        EXPECT_NEAR(camera.WorldToScreenPoint(ray.origin).z, camera.NearClipPlane(), 0.001f);
        // Each pixel's ray must pass through the world point, so it is cut with the plane through
        // that point that faces the camera.
        EXPECT_THAT(ray.GetPoint(Plane::Through(world, camera.Node().Forward()).Raycast(ray).value()), IsNear(world));
    }
}

// The overlay's own viewport is ignored: it takes the base's, and follows the base to the size of
// its target texture.
TEST_F(CameraTest, AnOverlayCameraDrawsWhereItsBaseDoes) {
    Show(R"(<Node id="over" name="over"><Camera renderType="overlay" viewport="0 0 0.1 0.1"/></Node>
            <Node name="base"><Camera stack="@over" viewport="0.5 0.5 0.5 0.5"/></Node>)");
    EXPECT_EQ(Get<Camera>("over").PixelRect(), (Rect{375, 667, 375, 667}));
    Get<Camera>("base").SetTargetTexture(New<RenderTexture>(Vector2Int{200, 100}));
    EXPECT_EQ(Get<Camera>("over").PixelRect(), (Rect{100, 50, 100, 50}));
}

// The box spans z from 4 to 6, and a default ray starts at the origin along +z. A start inside
// counts as distance 0, while a box behind or beside the ray is no hit. A plane is missed by rays
// that lead away from it or run parallel.
TEST(Geometry, RaysMeetOnlyWhatLiesAhead) {
    const Bounds box = Bounds::FromSize({0, 0, 5}, {2, 2, 2});
    EXPECT_EQ(box.Raycast({}), 4);
    EXPECT_EQ(box.Raycast({.origin = {0, 0, 5}}), 0);
    EXPECT_EQ(box.Raycast({.origin = {0, 0, 7}}), std::nullopt);
    EXPECT_EQ(box.Raycast({.origin = {1.5f, 0, 0}}), std::nullopt);

    EXPECT_EQ(Plane().Raycast({{0, 2, 0}, -Vector3::Up()}), 2);
    EXPECT_EQ(Plane().Raycast({{0, 2, 0}, Vector3::Up()}), std::nullopt);
    EXPECT_EQ(Plane().Raycast({{0, 2, 0}, Vector3::Right()}), std::nullopt);
}

} // namespace
} // namespace Engine
