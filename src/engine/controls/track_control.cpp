/*
 * Converts pointer positions into fractions of a track and hands them to `MoveHandleTo`, which
 * subclasses implement. A press decides where the handle is held, and later drags keep that
 * distance. `SpanBetween` goes the other way, from fractions to anchors.
 */
#include "engine/controls/track_control.h"

#include "runtime/fields.h"

namespace Engine {

void TrackControl::OnPointerDown(const PointerEvent& event) {
    Selectable::OnPointerDown(event);
    const bool isOnHandle = handle && handle->ContainsScreenPoint(event.position, event.pressHit.camera);
    // If the player presses the handle beside its middle, the handle must not jump to the pointer.
    gripOffset = isOnHandle ? FractionAt(event).value_or(HandleFraction()) - HandleFraction() : 0;
    // A press beside the handle moves its middle to the pointer at once, so `gripOffset` must
    // already be 0.
    if (!isOnHandle)
        OnDrag(event);
}

void TrackControl::OnDrag(const PointerEvent& event) {
    // If the handle is held 0.02 past its middle, a drag to 0.72 asks for 0.7.
    if (const std::optional<float> fraction = FractionAt(event); fraction && IsUsable())
        MoveHandleTo(*fraction - gripOffset);
}

void TrackControl::SpanBetween(const Handle<RectTransform>& part, float from, float to) const {
    if (!part)
        return;
    Vector2 min = part->AnchorMin();
    Vector2 max = part->AnchorMax();
    // Reversing swaps the ends: 0.2 to 0.4 becomes 0.8 to 0.6. The smaller one must be the
    // minimum.
    min[Axis()] = std::fmin(FlipIfReversed(from), FlipIfReversed(to));
    max[Axis()] = std::fmax(FlipIfReversed(from), FlipIfReversed(to));
    part->SetAnchors(min, max);
}

float TrackControl::FlipIfReversed(float fraction) const {
    const bool isReversed = direction == TrackDirection::RightToLeft || direction == TrackDirection::TopToBottom;
    return isReversed ? 1 - fraction : fraction;
}

std::optional<float> TrackControl::FractionAt(const PointerEvent& event) const {
    const RectTransform& track = handle && handle->ParentRect() ? *handle->ParentRect() : GetRectTransform();
    const std::optional<Vector2> point = track.ScreenPointToLocal(event.position, event.pressHit.camera);
    // A track without length would cause a division by 0.
    if (!point || track.Size()[Axis()] <= 0)
        return std::nullopt;
    return FlipIfReversed((*point - track.LocalRect().Min())[Axis()] / track.Size()[Axis()]);
}

void TrackControl::Describe(Fields<TrackControl>& fields) {
    fields.Inherit<Selectable>().Add("handle", &TrackControl::handle).Add("direction", &TrackControl::direction);
}

} // namespace Engine
