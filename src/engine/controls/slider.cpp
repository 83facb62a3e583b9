/*
 * Holds a number within a range and shows it with the fill and the handle. Drags, new limits and
 * `SetValue` share one path through `SetValueWithoutNotify`, which limits the value before it
 * places both parts.
 */
#include "engine/controls/slider.h"

#include "runtime/fields.h"
#include "runtime/numeric.h"

namespace Engine {

void Slider::SetValue(float wanted) {
    const float before = value;
    SetValueWithoutNotify(wanted);
    if (value != before)
        onValueChanged.Invoke(value);
}

void Slider::SetValueWithoutNotify(float wanted) {
    // Rounding comes before the limits, so 2.5 becomes 2, but a maximum of 2.4 turns 3 into 2.4.
    value = Clamp(wholeNumbers ? RoundHalfToEven(wanted) : wanted, minValue, maxValue);
    SpanBetween(fill, 0, NormalizedValue());
    SpanBetween(handle, NormalizedValue(), NormalizedValue());
}

float Slider::NormalizedValue() const {
    return InverseLerp(minValue, maxValue, value);
}

void Slider::SetMinValue(float least) {
    minValue = least;
    // Brings the value into the new range, and notifies listeners only if that changes it.
    SetValue(value);
}

void Slider::SetMaxValue(float greatest) {
    maxValue = greatest;
    SetValue(value);
}

void Slider::OnEnable() {
    TrackControl::OnEnable();
    // The value may come straight from data, neither limited nor shown yet.
    SetValueWithoutNotify(value);
}

void Slider::MoveHandleTo(float fraction) {
    SetValue(Lerp(minValue, maxValue, fraction));
}

void Slider::Describe(Fields<Slider>& fields) {
    fields.Inherit<TrackControl>()
        .Add("value", &Slider::value)
        .Add("min", &Slider::minValue)
        .Add("max", &Slider::maxValue)
        .Add("wholeNumbers", &Slider::wholeNumbers)
        .Add("fill", &Slider::fill)
        .Add("onValueChanged", &Slider::onValueChanged);
}

} // namespace Engine
