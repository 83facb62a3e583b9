/*
 * Produces made-up progress values in rounds of equal steps, changes the step size and the delay
 * after each round, and, unless it is stopped, ends by reporting the exact target.
 */
#include "game/common/scenes/simulated_progress_setting.h"

#include "engine/data/type_registry.h"
#include "runtime/fields.h"

namespace Pellory {

Routine SimulatedProgressSetting::StartAnimation(float startValue, float targetValue,
                                                 Callback<void(float)> updateProgress) const {
    // An arbitrary limit for steps that become so small that they may never reach the target.
    constexpr int maxRounds = 86400;
    // The step count, first step and first delay are read once, but the multiplier and the delay
    // increment are read from the asset after each round, so the asset must outlive the routine.
    const int stepsPerRound = iterationsBeforeUpdate;
    float current = startValue;
    float step = incrementBase;
    float delay = iterationDelay;
    updateProgress(current);
    // Without a delay or a step size, the progress jumps to the target.
    for (int round = 0; round < maxRounds && current < targetValue && delay > 0 && step > 0; ++round) {
        for (int i = 0; i < stepsPerRound; ++i) {
            co_await Seconds(delay);
            current += (targetValue - startValue) * step;
            // Passing the target ends the outer loop, too. The call after the loops then reports
            // the target instead of the overshoot.
            if (current > targetValue)
                break;
            updateProgress(current);
        }
        // With the defaults, the first round covers 10 * 0.01 = 10% of the distance in 1 second,
        // and the second one 9% in 1.25 seconds. The sum approaches 100% without reaching it.
        step *= incrementMultiplier;
        delay += iterationDelayIncrement;
    }
    updateProgress(targetValue);
}

void SimulatedProgressSetting::Describe(Fields<SimulatedProgressSetting>& fields) {
    fields.Add("iterationsBeforeUpdate", &SimulatedProgressSetting::iterationsBeforeUpdate)
        .Add("incrementBase", &SimulatedProgressSetting::incrementBase)
        .Add("incrementMultiplier", &SimulatedProgressSetting::incrementMultiplier)
        .Add("iterationDelay", &SimulatedProgressSetting::iterationDelay)
        .Add("iterationDelayIncrement", &SimulatedProgressSetting::iterationDelayIncrement);
}

const Registration simulatedProgressSetting([](TypeRegistry& types) { types.Add<SimulatedProgressSetting>(); });

} // namespace Pellory
