#include "engine/controls/scroll_view.h"

#include "engine/canvas/canvas.h"
#include "engine/controls/scrollbar.h"
#include "runtime/fields.h"
#include "runtime/numeric.h"

namespace Engine {
namespace {

constexpr float speedLeftAfterASecond = 0.135f;
constexpr float restingSpeed = 20;
constexpr float restingDistance = 0.25f;
/// `springRate` says how quickly stretched content springs back, and `trackingRate` how quickly the velocity adapts to
/// that of the finger. Both are per second.
constexpr float springRate = 20;
constexpr float trackingRate = 25;
/// When the content is pulled past its end, it follows the finger less and less. At first, it moves by this fraction of
/// the finger's movement.
constexpr float give = 0.55f;

/// Returns how far the content moves past its end if the finger pulls it by `pull`. `WithoutResistance` does the
/// opposite.
float WithResistance(float pull, float viewSize) {
    return pull * give * viewSize / (viewSize + std::abs(pull) * give);
}

float WithoutResistance(float stretch, float viewSize) {
    return stretch * viewSize / (give * std::fmax(viewSize - std::abs(stretch), 1.0f));
}

/// Converts a movement of the content into a change of its offset, or the other way round. The offset increases when
/// the content moves to the left or up.
Vector2 WithFlippedX(Vector2 movement) {
    return {-movement.x, movement.y};
}

} // namespace

RectTransform& ScrollView::Viewport() const {
    return content && content->ParentRect() ? *content->ParentRect() : GetRectTransform();
}

Vector2 ScrollView::ContentSize() const {
    return content ? content->Size().Scaled(content->Node().LocalScale().XY()) : Vector2();
}

Vector2 ScrollView::Offset() const {
    if (!content)
        return {};
    // The offset is 0 if the top left corners of the content and the viewport are at the same point. Smaller content
    // counts as if it filled the viewport. So with its pivot in the middle, it rests in the middle, at the offset 0.
    const Rect& view = Viewport().LocalRect();
    const Vector2 size = Vector2::Max(ContentSize(), view.Size());
    const Vector2 pivot = content->Pivot();
    const Vector2 position = content->Node().LocalPosition().XY();
    // The distances from the content's left edge to the viewport's, and from the viewport's top edge to the content's.
    return {view.x - position.x + size.x * pivot.x, position.y - view.YMax() + size.y * (1 - pivot.y)};
}

void ScrollView::SetOffset(Vector2 offset) {
    // Ignores an offset that isn't a finite number, because it would make all later positions invalid.
    if (content && std::isfinite(offset.x) && std::isfinite(offset.y) && offset != Offset())
        content->SetAnchoredPosition(content->AnchoredPosition() + WithFlippedX(offset - Offset()));
}

Vector2 ScrollView::MaxOffset() const {
    return Vector2::Max(ContentSize() - Viewport().Size(), {});
}

Vector2 ScrollView::NormalizedPosition() const {
    const auto scrolledShare = [&](int axis) { return MaxOffset()[axis] > 0 ? Offset()[axis] / MaxOffset()[axis] : 0; };
    return {scrolledShare(0), 1 - scrolledShare(1)};
}

void ScrollView::SetNormalizedPosition(Vector2 position) {
    for (const int axis : {0, 1})
        SetNormalizedPositionAlong(axis, position[axis]);
}

void ScrollView::SetNormalizedPositionAlong(int axis, float position) {
    Canvas::UpdateLayouts();
    Vector2 offset = Offset();
    offset[axis] = MaxOffset()[axis] * (axis == 0 ? position : 1 - position);
    SetOffset(offset);
    velocity[axis] = 0;
}

void ScrollView::OnPotentialDrag(const PointerEvent&) {
    StopMovement();
}

void ScrollView::OnBeginDrag(const PointerEvent& event) {
    // The content follows the finger from the point where it was pressed. If the player adds another finger during a
    // drag, the content follows that finger from the point where it is now.
    const Vector2 start = IsDragging() ? event.position : event.pressPosition;
    if (const std::optional<Vector2> point = Viewport().ScreenPointToLocal(start, event.pressHit.camera)) {
        draggingPointer = event.pointerId;
        dragPoint = *point;
        onGrab.Invoke();
    }
}

void ScrollView::OnDrag(const PointerEvent& event) {
    const std::optional<Vector2> point = Viewport().ScreenPointToLocal(event.position, event.pressHit.camera);
    if (draggingPointer != event.pointerId || !point)
        return;
    const Vector2 fingerMovement = *point - dragPoint;
    dragPoint = *point;
    // The offset grows when the content moves to the left or up.
    const Vector2 offsetChange = WithFlippedX(fingerMovement);
    Vector2 offset = Offset();
    for (const int axis : {0, 1}) {
        const float viewSize = Viewport().Size()[axis];
        if (!Scrolls(axis) || viewSize <= 0)
            continue;
        // Finds out where the content would be if it could follow the finger without resistance.
        const float oldOffsetInLimits = Clamp(offset[axis], 0, MaxOffset()[axis]);
        const float freeOffset =
            oldOffsetInLimits + WithoutResistance(offset[axis] - oldOffsetInLimits, viewSize) + offsetChange[axis];
        const float newOffsetInLimits = Clamp(freeOffset, 0, MaxOffset()[axis]);
        offset[axis] = newOffsetInLimits + (elastic ? WithResistance(freeOffset - newOffsetInLimits, viewSize) : 0);
    }
    draggedThisFrame += offset - Offset();
    SetOffset(offset);
}

void ScrollView::OnEndDrag(const PointerEvent& event) {
    if (draggingPointer != event.pointerId)
        return;
    draggingPointer.reset();
    draggedThisFrame = {};
    if (!inertia)
        StopMovement();
    onLetGo.Invoke();
}

void ScrollView::OnScroll(const PointerEvent& event) {
    // For the listeners, this is a short drag.
    onGrab.Invoke();
    Vector2 notches{event.scrollDelta.x, -event.scrollDelta.y};
    // A wheel that only turns vertically also scrolls a horizontal list.
    if (!vertical && notches.x == 0)
        notches.x = notches.y;
    Vector2 offset = Offset();
    for (const int axis : {0, 1}) {
        if (Scrolls(axis))
            offset[axis] = Clamp(offset[axis] + notches[axis] * wheelStep, 0, MaxOffset()[axis]);
    }
    SetOffset(offset);
    StopMovement();
    onLetGo.Invoke();
}

void ScrollView::OnCreate() {
    for (const int axis : {0, 1}) {
        if (const Handle<Scrollbar>& bar = axis == 0 ? horizontalScrollbar : verticalScrollbar)
            bar->onValueChanged.Add({this, [this, axis](float value) { SetNormalizedPositionAlong(axis, value); }});
    }
}

void ScrollView::OnDisable() {
    draggingPointer.reset();
    StopMovement();
}

void ScrollView::OnLateUpdate() {
    const float seconds = Time::UnscaledDeltaTime();
    if (IsDragging())
        TrackVelocity(seconds);
    else
        SetOffset({Coast(0, Offset().x, seconds), Coast(1, Offset().y, seconds)});

    const std::pair currentState(Offset(), MaxOffset());
    const bool hasChanged = std::exchange(reportedState, currentState) != currentState;
    if (hasChanged) {
        UpdateScrollbars();
        onValueChanged.Invoke(NormalizedPosition());
    }
}

void ScrollView::TrackVelocity(float seconds) {
    if (seconds > 0) {
        const Vector2 latest = std::exchange(draggedThisFrame, {}) / seconds;
        velocity = Vector2::Lerp(latest, velocity, std::exp(-trackingRate * seconds));
    }
}

float ScrollView::Coast(int axis, float offset, float seconds) {
    if (!Scrolls(axis))
        return offset;
    float& speed = velocity[axis];
    const float offsetInLimits = Clamp(offset, 0, MaxOffset()[axis]);
    const float stretch = offset - offsetInLimits;
    const bool isSlow = std::abs(speed) < restingSpeed;
    // Content that has almost stopped is moved to its exact resting place only once. Correcting rounding errors again
    // and again would cause a redraw in each frame.
    if (isSlow && std::abs(stretch) < restingDistance) {
        const bool wasMoving = std::exchange(speed, 0) != 0;
        return wasMoving ? offsetInLimits : offset;
    }
    if (elastic && stretch != 0) {
        // This is the exact solution for a critically damped spring, so a long frame doesn't make it swing:
        // stretch(t) = (stretch + (speed + springRate * stretch) * t) * exp(-springRate * t)
        // The new speed is the derivative of this.
        const float linearTerm = (speed + springRate * stretch) * seconds;
        const float decay = std::exp(-springRate * seconds);
        speed = (speed - springRate * linearTerm) * decay;
        return offsetInLimits + (stretch + linearTerm) * decay;
    }
    speed *= std::pow(speedLeftAfterASecond, seconds);
    const float next = offset + speed * seconds;
    return elastic ? next : Clamp(next, 0, MaxOffset()[axis]);
}

void ScrollView::UpdateScrollbars() {
    for (const int axis : {0, 1}) {
        if (const Handle<Scrollbar>& bar = axis == 0 ? horizontalScrollbar : verticalScrollbar) {
            bar->SetSize(MaxOffset()[axis] > 0 ? Viewport().Size()[axis] / ContentSize()[axis] : 1);
            bar->SetValueWithoutNotify(NormalizedPosition()[axis]);
        }
    }
}

void ScrollView::Describe(Fields<ScrollView>& fields) {
    fields.Add("content", &ScrollView::content)
        .Add("horizontal", &ScrollView::horizontal)
        .Add("vertical", &ScrollView::vertical)
        .Add("horizontalScrollbar", &ScrollView::horizontalScrollbar)
        .Add("verticalScrollbar", &ScrollView::verticalScrollbar)
        .Add("elastic", &ScrollView::elastic)
        .Add("inertia", &ScrollView::inertia)
        .Add("onValueChanged", &ScrollView::onValueChanged);
}

} // namespace Engine
