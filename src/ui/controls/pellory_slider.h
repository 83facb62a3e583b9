#pragma once

#include "engine/controls/slider.h"

namespace Nuvo {

/// A slider for which the XML can define buttons that change its value. While the player holds such a button, the value
/// changes faster and faster.
///
///     <PressTrigger onPress="@slider.AutoIncrement()" onRelease="@slider.StopAutoChange()"/>
class PellorySlider : public Slider {
public:
    /// While the player holds a button, the value changes in several stages. This is one stage, in which each step
    /// changes the value by `rate`.
    struct ThresholdRate {
        /// This stage begins when the previous one has lasted for this number of seconds.
        float threshold = 0;
        int rate = 1;

        static void Describe(Fields<ThresholdRate>& fields);
    };

    void Increment() { ChangeValue(nudgeAmount, 1); }
    void Decrement() { ChangeValue(nudgeAmount, -1); }
    /// Changes the value by `amount`, up if `sign` is 1 and down if it is -1. Does nothing while the slider is
    /// disabled.
    void ChangeValue(int amount, int sign);

    void AutoIncrement() { AutoChangeValue(1); }
    void AutoDecrement() { AutoChangeValue(-1); }
    void AutoChangeValue(int sign);
    void StopAutoChange() { StopRoutine(std::exchange(autoChange, nullptr)); }

    int CurrentRate() const { return stagesReached > 0 ? thresholdRates[stagesReached - 1].rate : baseRate; }
    /// While the player holds a button, the slider's speed changes in stages. Returns how many seconds the current
    /// stage lasts, or 0 if it is the last one.
    float NextThreshold() const { return HasNextStage() ? thresholdRates[stagesReached].threshold : 0; }

    static void Describe(Fields<PellorySlider>& fields);

private:
    bool HasNextStage() const { return stagesReached < thresholdRates.size(); }
    Routine KeepChanging(int sign);

    int nudgeAmount = 1;
    float initialDelay = 0.5f;
    float changeInterval = 0.1f;
    int baseRate = 1;
    std::vector<ThresholdRate> thresholdRates;

    size_t stagesReached = 0;
    Ref<RunningRoutine> autoChange;
};

} // namespace Nuvo
