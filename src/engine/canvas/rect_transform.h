#pragma once

#include "engine/canvas/node_roles.h"
#include "engine/layout/rect_offset.h"
#include "runtime/enum_names.h"

#include <memory>

namespace Engine {

class Camera;

/// Names for common anchors, each with a suitable pivot. `StretchTop` covers the parent's whole width at the top,
/// `StretchX` covers the whole width in the middle, and so on.
NAMED_ENUM(AnchorPreset, TopLeft, Top, TopRight, Left, Center, Right, BottomLeft, Bottom, BottomRight, StretchTop,
           StretchX, StretchBottom, StretchLeft, StretchY, StretchRight, Stretch);

enum class RectEdge { Left, Right, Top, Bottom };

/// Gives its node a rectangle, which is placed relative to the parent's rectangle. The anchors are points of the
/// parent's rectangle, as fractions of its size. The pivot is a point of the node's own rectangle, also as a fraction,
/// and lies at the node's position.
class RectTransform final : public Component {
public:
    /// Returns the node's `RectTransform`, or null if it has none. Don't store the pointer.
    static RectTransform* Of(const SceneNode& node);
    /// Creates a node with a `RectTransform`.
    static Handle<RectTransform> Create(std::string name, Handle<SceneNode> parent = nullptr);
    RectTransform* ParentRect() const;

    Vector2 AnchorMin() const { return anchorMin; }
    Vector2 AnchorMax() const { return anchorMax; }
    Vector2 Pivot() const { return pivot; }
    /// The position of the pivot relative to the anchors. If the two anchors differ, it is relative to a point between
    /// them. For example, if the pivot is 0.25, this point is a quarter of the way from `AnchorMin` to `AnchorMax`.
    Vector2 AnchoredPosition() const { return anchoredPosition; }
    Vector3 AnchoredPosition3D() const { return Vector3::FromXY(anchoredPosition, Node().LocalPosition().z); }
    /// The size of the rectangle, minus the distance between the anchors.
    Vector2 SizeDelta() const { return sizeDelta; }
    /// `OffsetMin` is the position of the bottom left corner relative to `AnchorMin`. `OffsetMax` is the position of
    /// the top right corner relative to `AnchorMax`.
    Vector2 OffsetMin() const { return anchoredPosition - sizeDelta.Scaled(pivot); }
    Vector2 OffsetMax() const { return OffsetMin() + sizeDelta; }

    void SetAnchorMin(Vector2 value) { SetAnchors(value, anchorMax); }
    void SetAnchorMax(Vector2 value) { SetAnchors(anchorMin, value); }
    void SetAnchors(Vector2 min, Vector2 max);
    /// Sets the anchors and the pivot. Along a stretched axis, the rectangle then fills its parent.
    void SetAnchors(AnchorPreset preset);
    void SetPivot(Vector2 value);
    void SetAnchoredPosition(Vector2 value);
    void SetAnchoredPosition3D(Vector3 value);
    void SetSizeDelta(Vector2 value);
    void SetOffsetMin(Vector2 value) { SetOffsets(value, OffsetMax()); }
    void SetOffsetMax(Vector2 value) { SetOffsets(OffsetMin(), value); }
    void SetOffsets(Vector2 min, Vector2 max);
    void SetSizeWithCurrentAnchors(int axis, float size);
    void SetInsetAndSizeFromParentEdge(RectEdge edge, float inset, float size);

    /// The rectangle in the space of its node, where the pivot is the origin.
    const Rect& LocalRect() const { return rect; }
    Vector2 Size() const { return rect.Size(); }
    float Width() const { return rect.width; }
    float Height() const { return rect.height; }
    /// Returns the corners in this order: bottom left, top left, top right, bottom right.
    std::array<Vector3, 4> LocalCorners() const;
    std::array<Vector3, 4> WorldCorners() const;

    // In the following functions, the camera is null for an overlay canvas. The world coordinates of such a canvas are
    // screen pixels.

    static Vector2 WorldToScreenPoint(Vector3 world, const Handle<Camera>& camera);
    /// Returns the point of the rectangle's plane that is seen at this screen point, in world coordinates. Returns null
    /// if the plane isn't seen there.
    std::optional<Vector3> ScreenPointToWorld(Vector2 screen, const Handle<Camera>& camera) const;
    std::optional<Vector2> ScreenPointToLocal(Vector2 screen, const Handle<Camera>& camera) const;
    bool ContainsScreenPoint(Vector2 screen, const Handle<Camera>& camera, RectOffset padding = {}) const;

    const NodeRoles& ComponentsByRole() const;

    static void Describe(Fields<RectTransform>& fields);

protected:
    void OnAttached() override;
    void OnMoved() override;
    void OnPlaced(Keep keptTransform) override;
    void OnEnable() override;
    void OnDisable() override;
    void OnParentChanged() override;

private:
    friend class LayoutRebuilder;

    struct LayoutState {
        void Invalidate() {
            sizes = {};
            isDirty = true;
        }

        std::array<std::optional<LayoutSizes>, 2> sizes;
        bool isDirty = true;
        bool isQueued = false;
    };

    /// The short keys that data files can use, such as "size" and "inset". Whenever one of them is read, all that were
    /// read so far are applied again. So their order doesn't matter.
    struct Shorthand;

    template <auto shorthandField, bool isPivot = false>
    static void AddShorthand(Fields<RectTransform>& fields, std::string_view key);
    void ApplyShorthand();
    void ApplyInset(const RectOffset& inset);

    Rect ParentArea() const;
    Vector2 AnchorPoint(const Rect& parentArea) const;
    void Refresh();
    void RefreshChildren();
    void AnnounceResize();

    Vector2 anchorMin{0.5f, 0.5f};
    Vector2 anchorMax{0.5f, 0.5f};
    Vector2 pivot{0.5f, 0.5f};
    Vector2 anchoredPosition;
    Vector2 sizeDelta{100, 100};

    Rect rect{-50, -50, 100, 100};
    /// The last known local position of the node. If the node has another one, other code has moved it, and
    /// `anchoredPosition` must be adapted.
    Vector2 knownPosition;
    bool isAttached = false;
    std::shared_ptr<Shorthand> shorthand;
    LayoutState layout;
    mutable NodeRoles roles;
    mutable uint32_t rolesVersion = 0;
};

} // namespace Engine
