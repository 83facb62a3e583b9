#pragma once

#include "engine/camera/geometry.h"
#include "engine/canvas/rect_transform.h"

namespace Nuvo {

class RectTransformExtension {
public:
    // The distance of a side from its anchor, inward

    static void SetLeft(RectTransform& element, float left);
    static void SetRight(RectTransform& element, float right);
    static void SetTop(RectTransform& element, float top);
    static void SetBottom(RectTransform& element, float bottom);
    static void SetAllPadding(RectTransform& element, float padding);

    static Rect GetWorldRect(const RectTransform& element);
    static Bounds GetWorldBounds(const RectTransform& element);

    /// In pixels from the top left, with y downward. With `localSpace`, the element's own rectangle
    /// is taken to lie in that node's space.
    static Rect GetScreenRect(const RectTransform& element, const Canvas& canvas,
                              const Handle<SceneNode>& localSpace = nullptr);
    /// The same in fractions of the camera's picture, or of the screen while there is no camera.
    static Rect GetNormalizedScreenRect(const RectTransform& element, const Canvas& canvas);
    /// In fractions from the bottom left, as a camera's viewport is.
    static Rect GetNormalizedCameraRect(const RectTransform& element, const Canvas& canvas);
    /// In the units of `canvasTransform`, by default the canvas's own, from its centre with y upward.
    static Rect GetCanvasModelRect(const RectTransform& element, const Canvas& canvas,
                                   const Handle<RectTransform>& canvasTransform = nullptr);

    /// The anchored position that puts the centre of `to` on a point of the world.
    static Vector2 WorldPositionToAnchoredPositionRelativeTo(Vector2 worldPosition, const RectTransform& to);
    /// The same for the centre of `from`.
    static Vector2 GetCenterPositionRelativeTo(const RectTransform& from, const RectTransform& to);
    /// The same for that centre, shifted once more by the anchored position of `from`.
    static Vector2 GetAnchoredPositionRelativeTo(const RectTransform& from, const RectTransform& to);

    static void CopyFromLocal(RectTransform& element, const RectTransform& source);

    // These move an element that is anchored to its parent's left edge, and leave its size alone.

    /// `rect` is in the parent's space.
    static void SetRect(RectTransform& element, const Rect& rect);
    static void SetRect(RectTransform& element, const Rect& rect, Vector2 pivot);
    static void CopyFromWorld(RectTransform& element, const RectTransform& source);
    static void SetParentRectStays(RectTransform& element, const Handle<SceneNode>& parent);
    static void SetParentRectStays(RectTransform& element, RectTransform& parent);
};

} // namespace Nuvo
