#pragma once

#include "engine/camera/geometry.h"
#include "engine/canvas/rect_transform.h"

namespace Nuvo {

class RectTransformExtension {
public:
    // The following functions set how far a side of the rectangle is from its anchor. Positive values move the side
    // inwards.

    static void SetLeft(RectTransform& element, float left);
    static void SetRight(RectTransform& element, float right);
    static void SetTop(RectTransform& element, float top);
    static void SetBottom(RectTransform& element, float bottom);
    static void SetAllPadding(RectTransform& element, float padding);

    static Rect GetWorldRect(const RectTransform& element);
    static Bounds GetWorldBounds(const RectTransform& element);

    /// Returns the rectangle of the element on the screen. It is in pixels from the top left corner, and y goes down.
    /// If `localSpace` is set, the position, rotation and scale of that node are used instead of the element's own.
    static Rect GetScreenRect(const RectTransform& element, const Canvas& canvas,
                              const Handle<SceneNode>& localSpace = nullptr);
    /// Does the same as `GetScreenRect`, but returns fractions of the size of the camera's picture. If there is no
    /// camera, they are fractions of the size of the screen.
    static Rect GetNormalizedScreenRect(const RectTransform& element, const Canvas& canvas);
    /// Does the same as `GetNormalizedScreenRect`, but from the bottom left corner, with y going up. The viewport of a
    /// camera has the same form.
    static Rect GetNormalizedCameraRect(const RectTransform& element, const Canvas& canvas);
    /// Returns the rectangle of the element in the units of `canvasTransform`, or of the canvas if that is null. It is
    /// relative to the centre of the canvas, and y goes up.
    static Rect GetCanvasModelRect(const RectTransform& element, const Canvas& canvas,
                                   const Handle<RectTransform>& canvasTransform = nullptr);

    /// Returns the anchored position that `to` must get, so that its centre is at this point of the world.
    static Vector2 WorldPositionToAnchoredPositionRelativeTo(Vector2 worldPosition, const RectTransform& to);
    /// Returns the anchored position that `to` must get, so that its centre is at the centre of `from`.
    static Vector2 GetCenterPositionRelativeTo(const RectTransform& from, const RectTransform& to);
    /// Returns the anchored position that `to` must get, so that its centre is at the centre of `from` plus the
    /// anchored position of `from`. This sum is a point in the space of `from`.
    static Vector2 GetAnchoredPositionRelativeTo(const RectTransform& from, const RectTransform& to);

    static void CopyFromLocal(RectTransform& element, const RectTransform& source);

    // The following functions move an element without changing its size. The element must be anchored to a point on the
    // left edge of its parent.

    /// Moves the element to the place of `rect`, which is in the parent's space.
    static void SetRect(RectTransform& element, const Rect& rect);
    static void SetRect(RectTransform& element, const Rect& rect, Vector2 pivot);
    static void CopyFromWorld(RectTransform& element, const RectTransform& source);
    static void SetParentRectStays(RectTransform& element, const Handle<SceneNode>& parent);
    static void SetParentRectStays(RectTransform& element, RectTransform& parent);
};

} // namespace Nuvo
