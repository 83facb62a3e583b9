/*
 * Lets the player change a slider by clicking or holding one of two buttons. In each update, a
 * button that is held alone sends a step through the same function that handles its clicks, so
 * both ways obey the same limits. Both buttons share one hold speed, which grows during a hold and
 * starts over on release. Once `SetActionSource` has registered the listener, a change of the
 * slider's value refreshes the buttons first and then reaches the action source.
 */
#include "ui/controls/custom_slider_view.h"

#include "engine/input/press_trigger.h"
#include "runtime/fields.h"
#include "runtime/numeric.h"
#include "ui/controls/custom_slider_button.h"

namespace Nuvo {

void CustomSliderView::SetActionSource(Handle<ISliderMenuActionSource> source) {
    actionSource = std::move(source);
    if (slider)
        slider->onValueChanged.Add({this, &CustomSliderView::OnSliderValueChanged});
}

void CustomSliderView::OnIncreaseButtonClicked(int step) {
    // `MaxValue` cuts the step short, but `increaseCap` only decides whether a step may start.
    // With a maximum of 10, a cap of 8 and a step of 4, the value goes from 7 to 10, and then no
    // further step starts.
    if (CanIncrease())
        slider->SetValue(std::fmin(MaxValue(), CurrentValue() + static_cast<float>(step)));
}

void CustomSliderView::OnDecreaseButtonClicked(int step) {
    if (CanDecrease())
        slider->SetValue(std::fmax(MinValue(), CurrentValue() - static_cast<float>(step)));
}

void CustomSliderView::SetSliderInteractable(bool interactable) {
    slider->SetInteractable(interactable);
    UpdateButtonsInteractable();
}

void CustomSliderView::SetCurrentValue(float value) {
    slider->SetValue(value);
    // Needed even though the listener does the same, because the listener exists only after
    // `SetActionSource`.
    UpdateButtonsInteractable();
}

void CustomSliderView::UpdateButtonsInteractable() {
    if (decreaseSliderButton)
        decreaseSliderButton->SetInteractable(SliderInteractable() && CanDecrease());
    if (increaseSliderButton)
        increaseSliderButton->SetInteractable(SliderInteractable() && CanIncrease());
}

void CustomSliderView::Describe(Fields<CustomSliderView>& fields) {
    fields.Add("slider", &CustomSliderView::slider)
        .Add("increaseButton", &CustomSliderView::increaseSliderButton)
        .Add("decreaseButton", &CustomSliderView::decreaseSliderButton)
        .Add("holdThresholdTime", &CustomSliderView::holdThresholdTime)
        .Add("initialScaling", &CustomSliderView::initialScaling)
        .Add("timeScaleThreshold", &CustomSliderView::timeScaleThreshold)
        .Add("scalingFactor", &CustomSliderView::scalingFactor);
}

void CustomSliderView::OnCreate() {
    if (!slider)
        slider = GetComponentInChildren<Slider>(Inactive::Include);
    for (const Handle<CustomSliderButton>& button : {increaseSliderButton, decreaseSliderButton}) {
        if (button)
            button->Node().GetOrAddComponent<PressTrigger>()->onRelease.Add({this, &CustomSliderView::ResetHoldSpeed});
    }
    // Both speed fields are 0 until this call. Without it, the first hold would step by 0, and
    // multiplying by `scalingFactor` wouldn't change that.
    ResetHoldSpeed();
}

void CustomSliderView::OnUpdate() {
    if (IsHeldAlone(increaseSliderButton, decreaseSliderButton))
        OnIncreaseButtonClicked(NextHoldStep(*increaseSliderButton));
    if (IsHeldAlone(decreaseSliderButton, increaseSliderButton))
        OnDecreaseButtonClicked(NextHoldStep(*decreaseSliderButton));
}

bool CustomSliderView::IsHeldAlone(const Handle<CustomSliderButton>& button,
                                   const Handle<CustomSliderButton>& other) const {
    // While both buttons are held, neither counts, so the value stands still.
    return button && button->IsHeld() && !(other && other->IsHeld()) && button->CurrentHoldTime() > holdThresholdTime;
}

int CustomSliderView::NextHoldStep(const CustomSliderButton& button) {
    // `timeUntilNextScale` is a point in the hold, not a remaining time. With the default
    // settings, the step is 1 at first, 2 once the hold passes 1 second, and 4 once it passes 2
    // seconds. It grows at most once per call.
    if (button.CurrentHoldTime() > timeUntilNextScale) {
        timeUntilNextScale += timeScaleThreshold;
        currentScaling *= scalingFactor;
    }
    return SaturatingCast<int>(currentScaling);
}

void CustomSliderView::ResetHoldSpeed() {
    timeUntilNextScale = timeScaleThreshold;
    currentScaling = initialScaling;
}

void CustomSliderView::OnSliderValueChanged(float value) {
    UpdateButtonsInteractable();
    if (actionSource)
        actionSource->OnSliderValueChanged(value);
}

} // namespace Nuvo
