#pragma once

#include "engine/canvas/node_roles.h"
#include "engine/layout/rect_offset.h"
#include "runtime/enum_names.h"

#include <memory>

namespace Engine {

class Camera;

/// Anchors by name, each with the pivot that suits it. `StretchTop` spans the width at the top,
/// `StretchX` the width in the middle, and so on.
NAMED_ENUM(AnchorPreset, TopLeft, Top, TopRight, Left, Center, Right, BottomLeft, Bottom, BottomRight, StretchTop,
           StretchX, StretchBottom, StretchLeft, StretchY, StretchRight, Stretch);

enum class RectEdge { Left, Right, Top, Bottom };

/// Gives its node a rectangle, placed within its parent's. The anchors are fractions of the parent's
/// rectangle, and the pivot, a fraction of its own, is the node's position. It is always up to date.
class RectTransform final : public Component {
public:
    /// Null when the node has none. Not to be stored.
    static RectTransform* Of(const SceneNode& node);
    /// A new node with one.
    static Handle<RectTransform> Create(std::string name, Handle<SceneNode> parent = nullptr);
    RectTransform* ParentRect() const;

    Vector2 AnchorMin() const { return anchorMin; }
    Vector2 AnchorMax() const { return anchorMax; }
    Vector2 Pivot() const { return pivot; }
    /// Of the pivot, from the same fraction of the way between the anchors.
    Vector2 AnchoredPosition() const { return anchoredPosition; }
    Vector3 AnchoredPosition3D() const { return Vector3::FromXY(anchoredPosition, Node().LocalPosition().z); }
    /// How much larger it is than the space between the anchors.
    Vector2 SizeDelta() const { return sizeDelta; }
    /// Of the bottom left corner from the lesser anchor, and of the top right one from the greater.
    Vector2 OffsetMin() const { return anchoredPosition - sizeDelta.Scaled(pivot); }
    Vector2 OffsetMax() const { return OffsetMin() + sizeDelta; }

    void SetAnchorMin(Vector2 value) { SetAnchors(value, anchorMax); }
    void SetAnchorMax(Vector2 value) { SetAnchors(anchorMin, value); }
    void SetAnchors(Vector2 min, Vector2 max);
    /// Also sets the pivot, and fills the parent along a stretched axis.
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

    /// With the pivot at the origin.
    const Rect& LocalRect() const { return rect; }
    Vector2 Size() const { return rect.Size(); }
    float Width() const { return rect.width; }
    float Height() const { return rect.height; }
    /// Bottom left, top left, top right, bottom right.
    std::array<Vector3, 4> LocalCorners() const;
    std::array<Vector3, 4> WorldCorners() const;

    // A null camera stands for an overlay canvas, whose world is the screen.

    static Vector2 WorldToScreenPoint(Vector3 world, const Handle<Camera>& camera);
    /// Where a screen point meets the rectangle's plane, if it does.
    std::optional<Vector3> ScreenPointToWorld(Vector2 screen, const Handle<Camera>& camera) const;
    std::optional<Vector2> ScreenPointToLocal(Vector2 screen, const Handle<Camera>& camera) const;
    bool ContainsScreenPoint(Vector2 screen, const Handle<Camera>& camera, RectOffset padding = {}) const;

    const NodeRoles& Roles() const;

    static void Describe(Fields<RectTransform>& fields);

protected:
    void OnAttached() override;
    void OnMoved() override;
    void OnPlaced(Keep keep) override;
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

    /// What data says in short. It is applied together, so that the order of the keys does not matter.
    struct Shorthand;

    template <auto member>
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
    /// Where it last put its node, which tells its own moves from those of others.
    Vector2 placedAt;
    bool isAttached = false;
    std::shared_ptr<Shorthand> shorthand;
    LayoutState layout;
    mutable NodeRoles roles;
    mutable uint32_t rolesVersion = 0;
};

} // namespace Engine
