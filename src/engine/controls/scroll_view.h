#pragma once

#include "engine/canvas/ui_component.h"
#include "engine/input/handlers.h"
#include "engine/scene/scene_event.h"

namespace Engine {

class Scrollbar;

/// Moves a content rectangle within its parent, the viewport. It needs a graphic to be hit, and a
/// `RectMask` to hide the rest. Content that fits rests where its pivot says.
/// An override of a hook or handler calls the one here.
class ScrollView : public UIComponent, public IDragHandler, public IScrollHandler {
public:
    /// In data, the node's first child unless another is given.
    const Handle<RectTransform>& Content() const { return content; }
    void SetContent(Handle<RectTransform> value) { content = std::move(value); }
    RectTransform& Viewport() const;
    const Handle<Scrollbar>& HorizontalScrollbar() const { return horizontalScrollbar; }
    const Handle<Scrollbar>& VerticalScrollbar() const { return verticalScrollbar; }

    /// How much of the content has passed the left and top edges; beyond its range while stretched.
    Vector2 Offset() const;
    void SetOffset(Vector2 offset);
    /// The greatest offset at rest.
    Vector2 Range() const;

    /// From 0 to 1 at rest, with 1 at the right and at the top. Setting it lays out first, and stops.
    Vector2 NormalizedPosition() const;
    void SetNormalizedPosition(Vector2 position);
    void SetNormalizedPositionAlong(int axis, float position);

    /// Of the offset, in units a second.
    Vector2 Velocity() const { return velocity; }
    void StopMovement() { velocity = {}; }
    bool IsDragging() const { return draggingPointer.has_value(); }

    void OnPotentialDrag(const PointerEvent& event) override;
    void OnBeginDrag(const PointerEvent& event) override;
    void OnDrag(const PointerEvent& event) override;
    void OnEndDrag(const PointerEvent& event) override;
    void OnScroll(const PointerEvent& event) override;

    static void Describe(Fields<ScrollView>& fields);

    /// Along which axes the player may scroll.
    bool horizontal = false;
    bool vertical = true;

    /// With the normalized position, once in each frame in which the content moved or the range changed.
    SceneEvent<Vector2> onValueChanged{this};
    /// The player takes hold of the content, and lets go. A turn of the wheel does both.
    SceneEvent<> onGrab{this};
    SceneEvent<> onLetGo{this};

protected:
    void OnCreate() override;
    void OnDisable() override;
    void OnLateUpdate() override;

private:
    bool Scrolls(int axis) const { return axis == 0 ? horizontal : vertical; }
    Vector2 ContentSize() const;
    void TrackVelocity(float seconds);
    float Coast(int axis, float offset, float seconds);
    void UpdateScrollbars();

    Handle<RectTransform> content;
    Handle<Scrollbar> horizontalScrollbar;
    Handle<Scrollbar> verticalScrollbar;
    /// Whether it can be stretched past its ends, to spring back.
    bool elastic = true;
    bool inertia = true;
    /// Units to a notch of the wheel.
    static constexpr float wheelStep = 100;

    Vector2 velocity;
    std::optional<int> draggingPointer;
    /// In the viewport's space.
    Vector2 dragPoint;
    Vector2 draggedThisFrame;
    /// The offset and the range.
    std::optional<std::pair<Vector2, Vector2>> reported;
};

} // namespace Engine
