#pragma once

#include "engine/canvas/ui_component.h"
#include "engine/input/handlers.h"
#include "engine/scene/scene_event.h"

namespace Engine {

class Scrollbar;

/// Lets the player scroll a rectangle, the content, within its parent, the viewport. The viewport needs a graphic that
/// pointers can hit, and a `RectMask` that hides the content outside of it. If the content is smaller than the
/// viewport, the content's pivot says where it rests.
///
/// If a subclass overrides a lifecycle function or a handler, it must also call the function of this class.
class ScrollView : public UIComponent, public IDragHandler, public IScrollHandler {
public:
    /// The rectangle that is scrolled. If the XML doesn't set it, this is the first child of the node, or what a
    /// `RecyclingScroller` on this node has created.
    const Handle<RectTransform>& Content() const { return content; }
    void SetContent(Handle<RectTransform> value) { content = std::move(value); }
    RectTransform& Viewport() const;
    const Handle<Scrollbar>& HorizontalScrollbar() const { return horizontalScrollbar; }
    const Handle<Scrollbar>& VerticalScrollbar() const { return verticalScrollbar; }

    /// Returns how far the content has moved past the left and the top edge of the viewport. While the player pulls the
    /// content past its ends, this is less than 0 or more than `MaxOffset`.
    Vector2 Offset() const;
    void SetOffset(Vector2 offset);
    /// Returns the greatest offset that the content can have at rest.
    Vector2 MaxOffset() const;

    /// Returns the position as fractions: 0 is at the left and at the bottom, and 1 at the right and at the top. The
    /// next two functions set the position. They update the layout first, and stop the movement.
    Vector2 NormalizedPosition() const;
    void SetNormalizedPosition(Vector2 position);
    void SetNormalizedPositionAlong(int axis, float position);

    /// Returns how fast the offset changes, in units per second.
    Vector2 Velocity() const { return velocity; }
    void StopMovement() { velocity = {}; }
    bool IsDragging() const { return draggingPointer.has_value(); }

    void OnPotentialDrag(const PointerEvent& event) override;
    void OnBeginDrag(const PointerEvent& event) override;
    void OnDrag(const PointerEvent& event) override;
    void OnEndDrag(const PointerEvent& event) override;
    void OnScroll(const PointerEvent& event) override;

    static void Describe(Fields<ScrollView>& fields);

    /// This and the next field say along which axes the player can scroll.
    bool horizontal = false;
    bool vertical = true;

    /// `OnLateUpdate` invokes this with the normalized position when it runs for the first time, and then whenever
    /// `Offset` or `MaxOffset` has changed since it last ran.
    SceneEvent<Vector2> onValueChanged{this};
    /// This event is invoked when the player begins to drag the content, and the next one when the player lets go.
    /// Turning the mouse wheel invokes both.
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
    /// Whether the player can pull the content past its ends. It then springs back.
    bool elastic = true;
    bool inertia = true;
    /// How far one notch of the mouse wheel scrolls, in units.
    static constexpr float wheelStep = 100;

    Vector2 velocity;
    std::optional<int> draggingPointer;
    /// The last position of the pointer that drags the content, in the viewport's local space.
    Vector2 dragPoint;
    Vector2 draggedThisFrame;
    /// The offset and the greatest offset for which `onValueChanged` was last invoked.
    std::optional<std::pair<Vector2, Vector2>> reportedState;
};

} // namespace Engine
