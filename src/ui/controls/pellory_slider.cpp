/*
 * Changes a slider's value in single steps, or repeatedly through a routine whose step size
 * depends on `stagesReached`.
 */
#include "ui/controls/pellory_slider.h"

#include "runtime/fields.h"

namespace Nuvo {

void PellorySlider::ChangeValue(int amount, int sign) {
    if (IsUsable())
        SetValue(GetValue() + static_cast<float>(amount * sign));
}

void PellorySlider::AutoChangeValue(int sign) {
    // Two routines would share `stagesReached`, so the old one stops before the reset.
    StopAutoChange();
    stagesReached = 0;
    autoChange = StartRoutine(KeepChanging(sign));
}

Routine PellorySlider::KeepChanging(int sign) {
    co_await Seconds(initialDelay);
    for (float secondsInStage = 0;;) {
        ChangeValue(CurrentRate(), sign);
        secondsInStage += changeInterval;
        // In the last stage `NextThreshold` returns 0, so without `HasNextStage` the index would
        // run past the list.
        if (HasNextStage() && NextThreshold() <= secondsInStage) {
            // Must precede the increment, after which `NextThreshold` refers to the following
            // stage. Time beyond the threshold counts towards the new stage.
            secondsInStage -= NextThreshold();
            ++stagesReached;
        }
        co_await Seconds(changeInterval);
    }
}

void PellorySlider::ThresholdRate::Describe(Fields<ThresholdRate>& fields) {
    fields.Add("after", &ThresholdRate::threshold).Add("rate", &ThresholdRate::rate);
}

void PellorySlider::Describe(Fields<PellorySlider>& fields) {
    fields.Inherit<Slider>()
        .Add("nudge", &PellorySlider::nudgeAmount)
        .Add("initialDelay", &PellorySlider::initialDelay)
        .Add("changeInterval", &PellorySlider::changeInterval)
        .Add("baseRate", &PellorySlider::baseRate)
        .Add("stages", &PellorySlider::thresholdRates);
}

} // namespace Nuvo
