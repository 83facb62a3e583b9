/*
 * Keeps a scrollbar's value and size within their limits, and shows both through the anchors of
 * the handle. The setters store first and then call `PlaceHandle`, while a drag arrives in
 * `MoveHandleTo` and goes on to `SetValue`.
 */
#include "engine/controls/scrollbar.h"

#include "runtime/fields.h"
#include "runtime/numeric.h"

namespace Engine {
namespace {

constexpr float minSize = 0.05f;

} // namespace

void Scrollbar::SetValue(float wanted) {
    const float before = value;
    SetValueWithoutNotify(wanted);
    if (value != before)
        onValueChanged.Invoke(value);
}

void Scrollbar::SetValueWithoutNotify(float wanted) {
    value = Clamp01(wanted);
    PlaceHandle();
}

void Scrollbar::SetSize(float share) {
    size = Clamp(share, minSize, 1);
    PlaceHandle();
}

void Scrollbar::OnEnable() {
    TrackControl::OnEnable();
    PlaceHandle();
}

void Scrollbar::MoveHandleTo(float fraction) {
    // A handle that fills the track has no room to move, and the division would be by 0. With size
    // 0.2, fraction 0.3 gives value 0.25.
    if (size < 1)
        SetValue((fraction - size / 2) / (1 - size));
}

void Scrollbar::PlaceHandle() {
    SpanBetween(handle, HandleFraction() - size / 2, HandleFraction() + size / 2);
}

void Scrollbar::Describe(Fields<Scrollbar>& fields) {
    fields.Inherit<TrackControl>()
        .Add("value", &Scrollbar::value)
        .Add("handleSize", &Scrollbar::size)
        .Add("onValueChanged", &Scrollbar::onValueChanged);
}

} // namespace Engine
