/*
 * Connects two buttons to a slider, so that a click moves the value by one step and each change of
 * the value decides which buttons stay enabled.
 */
#include "ui/controls/incremental_slider.h"

#include "engine/controls/button.h"
#include "runtime/fields.h"

namespace Nuvo {

void IncrementalSlider::OnStart() {
    Slider::OnStart();
    // Both buttons must be bound, because they are used without a null check here and in
    // `OnValueChanged`.
    incrementButton->onClick.Add({this, &IncrementalSlider::OnIncrement});
    decrementButton->onClick.Add({this, &IncrementalSlider::OnDecrement});
    onValueChanged.Add({this, &IncrementalSlider::OnValueChanged});
}

void IncrementalSlider::Step(float amount) {
    if (IsUsable())
        SetValue(GetValue() + amount);
}

void IncrementalSlider::OnValueChanged(float newValue) {
    // In a range from 0 to 10, the value 10 disables the increment button, and 9 enables it again.
    incrementButton->SetEnabled(newValue < MaxValue());
    decrementButton->SetEnabled(MinValue() < newValue);
}

void IncrementalSlider::Describe(Fields<IncrementalSlider>& fields) {
    fields.Inherit<Slider>()
        .Add("increment", &IncrementalSlider::incrementButton)
        .Add("decrement", &IncrementalSlider::decrementButton)
        .Add("step", &IncrementalSlider::incrementAmount);
}

} // namespace Nuvo
