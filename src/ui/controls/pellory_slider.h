#pragma once

#include "engine/controls/slider.h"

namespace Nuvo {

/// A slider for step buttons, which data binds to it. While one is held, the value moves ever faster.
///
///     <PressTrigger onPress="@slider.AutoIncrement()" onRelease="@slider.StopAutoChange()"/>
class PellorySlider : public Slider {
public:
    /// A stage of the acceleration.
    struct ThresholdRate {
        /// Seconds after the stage before began.
        float threshold = 0;
        int rate = 1;

        static void Describe(Fields<ThresholdRate>& fields);
    };

    void Increment() { ChangeValue(nudgeAmount, 1); }
    void Decrement() { ChangeValue(nudgeAmount, -1); }
    /// Does nothing while the slider itself cannot be used.
    void ChangeValue(int amount, int sign);

    void AutoIncrement() { AutoChangeValue(1); }
    void AutoDecrement() { AutoChangeValue(-1); }
    void AutoChangeValue(int sign);
    void StopAutoChange() { StopRoutine(std::exchange(autoChange, nullptr)); }

    int CurrentRate() const { return stagesReached > 0 ? thresholdRates[stagesReached - 1].rate : baseRate; }
    /// 0 in the last stage.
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
