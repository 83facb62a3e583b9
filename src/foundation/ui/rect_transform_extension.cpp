/*
 * Converts the rectangles of UI elements between world, screen and canvas coordinates, and moves
 * elements to a given place. The conversions build on one another: the screen rectangle is divided
 * by the picture size, and the camera and canvas forms are derived from these fractions. Moves to
 * a rectangle end in `SetRect`, which needs a parent with a `RectTransform`. Moves based on world
 * corners reach it through `PlaceOver`, which also sets the depth.
 */
#include "foundation/ui/rect_transform_extension.h"

#include "engine/camera/camera.h"
#include "engine/canvas/canvas.h"
#include "engine/render/screen.h"
#include "runtime/console.h"

namespace Nuvo {
namespace {

struct Corners {
    Vector3 min;
    Vector3 max;
};

// Returns null for an overlay canvas even if a world camera is set on it.
Handle<Camera> CameraOf(const Canvas& canvas) {
    return canvas.GetRenderMode() == RenderMode::Overlay ? nullptr : canvas.WorldCamera();
}

// An overlay canvas has no camera of its own here, so it is measured by the main camera's picture.
// The screen size is used only if there is no main camera either.
Vector2 PixelSizeFor(const Canvas& canvas) {
    const Handle<Camera> camera = CameraOf(canvas) ? CameraOf(canvas) : Camera::Main();
    return camera ? camera->PixelRect().Size() : Screen::Size().ToFloat();
}

/// Returns the lower left and the upper right corner of the element in the space of a node, or in the world if `space`
/// is null.
Corners CornersIn(const Handle<SceneNode>& space, const RectTransform& element) {
    // Without a space, the identity transform leaves the corners in world coordinates.
    const Affine toSpace = space ? space->WorldToLocal() : Affine();
    const std::array corners = element.WorldCorners();
    return {toSpace.MapPoint(corners[0]), toSpace.MapPoint(corners[2])};
}

void PlaceOver(RectTransform& element, const Corners& corners) {
    RectTransformExtension::SetRect(element, Rect::FromMinMax(corners.min.XY(), corners.max.XY()));
    // Must follow `SetRect`, because it reads back the x and y set there and adds the depth
    // halfway between the corners.
    element.SetAnchoredPosition3D(Vector3::FromXY(element.AnchoredPosition(), (corners.min.z + corners.max.z) / 2));
}

Vector2 WorldPointOf(const RectTransform& element, Vector2 local) {
    return element.Node().TransformPoint(Vector3::FromXY(local)).XY();
}

} // namespace

void RectTransformExtension::SetLeft(RectTransform& element, float left) {
    element.SetOffsetMin({left, element.OffsetMin().y});
}

void RectTransformExtension::SetRight(RectTransform& element, float right) {
    // The offset is measured to the right of the anchor, so moving the side inwards by 10 needs
    // -10. `SetTop` negates for the same reason.
    element.SetOffsetMax({-right, element.OffsetMax().y});
}

void RectTransformExtension::SetTop(RectTransform& element, float top) {
    element.SetOffsetMax({element.OffsetMax().x, -top});
}

void RectTransformExtension::SetBottom(RectTransform& element, float bottom) {
    element.SetOffsetMin({element.OffsetMin().x, bottom});
}

void RectTransformExtension::SetAllPadding(RectTransform& element, float padding) {
    element.SetOffsets({padding, padding}, {-padding, -padding});
}

Rect RectTransformExtension::GetWorldRect(const RectTransform& element) {
    const std::array corners = element.WorldCorners();
    // Spans two opposite corners, so it matches the outline only if the element isn't turned. The
    // depth is dropped.
    return Rect::FromMinMax(corners[0].XY(), corners[2].XY());
}

Bounds RectTransformExtension::GetWorldBounds(const RectTransform& element) {
    const Rect rect = GetWorldRect(element);
    return Bounds::FromSize(Vector3::FromXY(rect.Center()), Vector3::FromXY(rect.Size()));
}

Rect RectTransformExtension::GetScreenRect(const RectTransform& element, const Canvas& canvas,
                                           const Handle<SceneNode>& localSpace) {
    // The corners are relative to this node. A caller can pass another one, such as the parent, to ignore how the
    // element itself is moved, scaled and turned.
    const SceneNode& origin = localSpace ? *localSpace : element.Node();
    // Goes from local space through the world to the screen, then flips y: on a screen 1080 high,
    // a point at 1000 becomes 80.
    const auto toScreen = [&](Vector3 corner) {
        const Vector2 point = RectTransform::WorldToScreenPoint(origin.TransformPoint(corner), CameraOf(canvas));
        return Vector2{point.x, static_cast<float>(Screen::Height()) - point.y};
    };
    // After the flip, the top left corner has the smallest y, so it serves as the minimum, unlike
    // in `GetWorldRect`.
    const std::array corners = element.LocalCorners();
    const Vector3 topLeft = corners[1];
    const Vector3 bottomRight = corners[3];
    return Rect::FromMinMax(toScreen(topLeft), toScreen(bottomRight));
}

Rect RectTransformExtension::GetNormalizedScreenRect(const RectTransform& element, const Canvas& canvas) {
    const Rect rect = GetScreenRect(element, canvas);
    const Vector2 size = PixelSizeFor(canvas);
    return {rect.x / size.x, rect.y / size.y, rect.width / size.x, rect.height / size.y};
}

Rect RectTransformExtension::GetNormalizedCameraRect(const RectTransform& element, const Canvas& canvas) {
    // The lower edge is y plus height from the top. With y 0.1 and height 0.3, the result starts
    // at 1 - 0.3 - 0.1 = 0.6.
    const Rect rect = GetNormalizedScreenRect(element, canvas);
    // In `rect`, y goes down. For a camera, it goes up.
    return {rect.x, 1 - rect.height - rect.y, rect.width, rect.height};
}

Rect RectTransformExtension::GetCanvasModelRect(const RectTransform& element, const Canvas& canvas,
                                                const Handle<RectTransform>& canvasTransform) {
    // The largest y is the lower edge, which becomes the start of the result. For a size of 800 by
    // 600, x 0.25 and `YMax` 0.75 become -200 and -150.
    const Rect rect = GetNormalizedScreenRect(element, canvas);
    const Vector2 size = canvasTransform ? canvasTransform->Size() : canvas.GetRectTransform().Size();
    // In the canvas, the centre is 0 and y goes up.
    return {(rect.x - 0.5f) * size.x, (0.5f - rect.YMax()) * size.y, rect.width * size.x, rect.height * size.y};
}

Vector2 RectTransformExtension::WorldPositionToAnchoredPositionRelativeTo(Vector2 worldPosition,
                                                                          const RectTransform& to) {
    // The distance from the current centre to the point is added to the current position. With
    // position 100, centre 20 and point 50, the result is 130. The distance is in the space of
    // `to`, so `to` mustn't be scaled or turned relative to its parent.
    const Vector2 local = to.Node().InverseTransformPoint(Vector3::FromXY(worldPosition)).XY();
    return local + to.AnchoredPosition() - to.LocalRect().Center();
}

Vector2 RectTransformExtension::GetCenterPositionRelativeTo(const RectTransform& from, const RectTransform& to) {
    return WorldPositionToAnchoredPositionRelativeTo(WorldPointOf(from, from.LocalRect().Center()), to);
}

Vector2 RectTransformExtension::GetAnchoredPositionRelativeTo(const RectTransform& from, const RectTransform& to) {
    const Vector2 local = from.LocalRect().Center() + from.AnchoredPosition();
    return WorldPositionToAnchoredPositionRelativeTo(WorldPointOf(from, local), to);
}

void RectTransformExtension::CopyFromLocal(RectTransform& element, const RectTransform& source) {
    // The position and size delta are relative to the anchors and the pivot, so they mean the same
    // only if these are copied too.
    element.SetAnchors(source.AnchorMin(), source.AnchorMax());
    element.SetPivot(source.Pivot());
    element.SetAnchoredPosition3D(source.AnchoredPosition3D());
    element.SetSizeDelta(source.SizeDelta());
}

// Only moves the element. It must already have the size of `rect`, and be anchored to a point on the left edge of its
// parent. `rect` is relative to the parent's pivot.
void RectTransformExtension::SetRect(RectTransform& element, const Rect& rect) {
    const RectTransform* parent = element.ParentRect();
    if (!parent) {
        Console::LogError("Not implemented in non-RectTransform parent case.", &element);
        return;
    }
    // Take a parent of 400 by 300 with a centred pivot, and a rectangle of 80 by 40 at (-100,
    // -50). From the parent's lower left corner, it is at (100, 100), and a centred element pivot
    // is at (140, 120). With the anchor at the top left, (0, 300), the anchored position is (140,
    // -180).
    const Vector2 rectFromParentsCorner = rect.Min() + parent->Size().Scaled(parent->Pivot());
    const Vector2 pivotFromParentsCorner = rectFromParentsCorner + rect.Size().Scaled(element.Pivot());
    const Vector2 anchorFromParentsCorner{0, element.AnchorMax().y * parent->Height()};
    element.SetAnchoredPosition(pivotFromParentsCorner - anchorFromParentsCorner);
}

void RectTransformExtension::SetRect(RectTransform& element, const Rect& rect, Vector2 pivot) {
    // The pivot must be set first, because `SetRect` uses it to calculate the position.
    element.SetPivot(pivot);
    SetRect(element, rect);
}

void RectTransformExtension::CopyFromWorld(RectTransform& element, const RectTransform& source) {
    // The corners are converted to the space of the element's own parent, as `SetRect` expects.
    PlaceOver(element, CornersIn(element.Node().Parent(), source));
}

void RectTransformExtension::SetParentRectStays(RectTransform& element, const Handle<SceneNode>& parent) {
    // A null parent, or one without a `RectTransform`, can't be used by `SetRect`, so the node is
    // only moved over with its world placement kept.
    if (RectTransform* parentRect = parent ? RectTransform::Of(*parent) : nullptr)
        SetParentRectStays(element, *parentRect);
    else
        element.Node().SetParent(parent, Keep::World);
}

void RectTransformExtension::SetParentRectStays(RectTransform& element, RectTransform& parent) {
    // The corners must be taken before the parent changes, since that can move the element in the
    // world. `PlaceOver` comes last, because it calculates from the new parent.
    const Corners corners = CornersIn(&parent.Node(), element);
    element.Node().SetParent(&parent.Node(), Keep::Local);
    PlaceOver(element, corners);
}

} // namespace Nuvo
