/*
 * Keeps a list of the enabled cameras and converts points between world, viewport and screen
 * space. `OnEnable` and `OnDisable` maintain the list, which supplies the main camera, the drawing
 * order and the base camera of an overlay. Screen conversions go through `PixelRect`, which uses
 * the base camera's target and viewport, while `ViewHeightAt` hides the difference between the two
 * projections from most of the conversions.
 */
#include "engine/camera/camera.h"

#include "engine/render/render_texture.h"
#include "engine/render/screen.h"
#include "runtime/fields.h"
#include "runtime/sort.h"

#include <algorithm>

namespace Engine {
namespace {

// In the order of enabling, so `Main` prefers the tagged camera that was enabled earliest.
std::vector<Handle<Camera>> enabledCameras;

/// Reads a layer mask from the names of the layers, such as "Default, UI", or from a number. Writes it as a number.
struct LayerNames {
    static void Read(const Value& data, uint32_t& mask, ReadContext& context) {
        // A number is read with 64 bits, because a mask with the highest bit set doesn't fit into
        // a signed 32-bit integer.
        mask =
            data.IsText() ? Layers::MaskOf(data.ToString()) : static_cast<uint32_t>(FromValue<int64_t>(data, context));
    }
    static Value Write(uint32_t mask, WriteContext&) { return static_cast<int64_t>(mask); }
};

} // namespace

Camera::Camera() = default;
Camera::~Camera() = default;

Handle<Camera> Camera::Main() {
    for (const Handle<Camera>& camera : enabledCameras) {
        if (camera->Node().Tag() == "MainCamera")
            return camera;
    }
    return nullptr;
}

std::vector<Handle<Camera>> Camera::DrawOrder() {
    std::vector<Handle<Camera>> byDepth = enabledCameras;
    SortBy(byDepth, [](const Handle<Camera>& camera) { return camera->depth; });
    std::vector<Handle<Camera>> order;
    for (const Handle<Camera>& base : byDepth) {
        // An overlay draws only through a base camera's stack. In no stack, it is left out; in
        // two, it appears twice.
        if (base->renderType != CameraRenderType::Base)
            continue;
        order.push_back(base);
        for (const Handle<Camera>& overlay : base->stack) {
            if (overlay && overlay->IsActiveAndEnabled() && overlay->renderType == CameraRenderType::Overlay)
                order.push_back(overlay);
        }
    }
    return order;
}

void Camera::OnEnable() {
    enabledCameras.emplace_back(this);
}

void Camera::OnDisable() {
    std::erase(enabledCameras, this);
}

void Camera::SetOrthographic(bool value) {
    SetAndRedraw(orthographic, value);
}

void Camera::SetOrthographicSize(float value) {
    SetAndRedraw(orthographicSize, value);
}

void Camera::SetFieldOfView(float value) {
    SetAndRedraw(fieldOfView, value);
}

void Camera::SetCullingMask(uint32_t value) {
    SetAndRedraw(cullingMask, value);
}

void Camera::SetBackgroundColor(Color value) {
    SetAndRedraw(backgroundColor, value);
}

void Camera::SetRenderType(CameraRenderType value) {
    SetAndRedraw(renderType, value);
}

void Camera::SetTargetTexture(Ref<RenderTexture> value) {
    SetAndRedraw(targetTexture, std::move(value));
}

void Camera::SetStack(std::vector<Handle<Camera>> overlays) {
    SetAndRedraw(stack, std::move(overlays));
}

const Camera& Camera::Base() const {
    if (renderType == CameraRenderType::Overlay) {
        for (const Handle<Camera>& camera : enabledCameras) {
            if (camera->renderType == CameraRenderType::Base &&
                std::ranges::find(camera->stack, this, &Handle<Camera>::Get) != camera->stack.end())
                return *camera;
        }
    }
    // An overlay that is in no enabled base camera's stack uses its own target and viewport.
    return *this;
}

Rect Camera::PixelRect() const {
    const Camera& base = Base();
    const Vector2 target = (base.targetTexture ? base.targetTexture->Size() : Screen::Size()).ToFloat();
    // For example, a viewport from (0.5, 0) to (1, 1) on a target of 1920 x 1080 covers x from 960
    // to 1920.
    return Rect::FromMinMax(base.viewport.Min().Scaled(target), base.viewport.Max().Scaled(target));
}

float Camera::ViewHeightAt(float distance) const {
    // An orthographic size of 5 gives 10 at every distance. A perspective angle of 60 degrees
    // gives about 11.5 at distance 10.
    return 2 * (orthographic ? orthographicSize : distance * std::tan(fieldOfView * degreesToRadians / 2));
}

Vector3 Camera::WorldToViewportPoint(Vector3 world) const {
    const Vector3 viewPoint = WorldToView().MapPoint(world);
    const float height = ViewHeightAt(viewPoint.z);
    // In perspective, the height is 0 for a point at the camera's own depth, and the division
    // below would fail. Behind the camera, the height is negative, which mirrors x and y, so check
    // z before using them.
    if (height == 0)
        return {0, 0, viewPoint.z};
    return {0.5f + viewPoint.x / (height * Aspect()), 0.5f + viewPoint.y / height, viewPoint.z};
}

Vector3 Camera::ViewportToWorldPoint(Vector3 point) const {
    const float height = ViewHeightAt(point.z);
    const Vector3 viewPoint{(point.x - 0.5f) * height * Aspect(), (point.y - 0.5f) * height, point.z};
    return Node().Position() + Node().Rotation() * viewPoint;
}

Vector3 Camera::ScreenToViewportPoint(Vector3 screen) const {
    const Rect pixels = PixelRect();
    return {(screen.x - pixels.x) / pixels.width, (screen.y - pixels.y) / pixels.height, screen.z};
}

Vector3 Camera::ViewportToScreenPoint(Vector3 point) const {
    const Rect pixels = PixelRect();
    return Vector3::FromXY(pixels.Min() + point.XY().Scaled(pixels.Size()), point.z);
}

Ray Camera::ScreenPointToRay(Vector2 screen) const {
    return ViewportPointToRay(ScreenToViewportPoint(Vector3::FromXY(screen)).XY());
}

Ray Camera::ViewportPointToRay(Vector2 point) const {
    // With 0, all rays of an orthographic camera point straight along its z axis and differ only
    // in their origin.
    const float heightPerDistance = orthographic ? 0 : ViewHeightAt(1);
    const Vector3 direction{(point.x - 0.5f) * heightPerDistance * Aspect(), (point.y - 0.5f) * heightPerDistance, 1};
    return {ViewportToWorldPoint(Vector3::FromXY(point, nearClipPlane)), Node().Rotation() * direction.Normalized()};
}

Affine Camera::WorldToView() const {
    return Affine::InverseOf(Node().Position(), Node().Rotation(), Vector3::One());
}

Affine Camera::ViewToScreen() const {
    const Rect pixels = PixelRect();
    // The result is divided by `w`. This is the distance for a perspective camera, and 1 for an orthographic one.
    const float scale = pixels.height / ViewHeightAt(1);
    const Vector3 center = Vector3::FromXY(pixels.Center(), 1);
    // In perspective, the centre is multiplied by z, so that it survives the division by `w`. With
    // scale 900 and centre x 960, the view point (1, 0, 2) gives x = 900 + 1920 = 2820 and w = 2,
    // which is pixel 1410.
    return {{scale, 0, 0}, {0, scale, 0}, orthographic ? Vector3() : center, orthographic ? center : Vector3()};
}

// The near and far planes, depth and viewport have no setters and come from these fields. The
// target texture is not among them, and is set only in code.
void Camera::Describe(Fields<Camera>& fields) {
    fields.Add("orthographic", &Camera::orthographic)
        .Add("orthographicSize", &Camera::orthographicSize)
        .Add("fieldOfView", &Camera::fieldOfView)
        .Add("near", &Camera::nearClipPlane)
        .Add("far", &Camera::farClipPlane)
        .Add("depth", &Camera::depth)
        .Add<LayerNames>("layers", &Camera::cullingMask)
        .Add("background", &Camera::backgroundColor)
        .Add("renderType", &Camera::renderType)
        .Add("stack", &Camera::stack)
        .Add("viewport", &Camera::viewport);
}

} // namespace Engine
