#pragma once

#include "engine/assets/asset.h"
#include "engine/frame/routine.h"
#include "runtime/fields_fwd.h"

namespace Pellory {

/// Moves a progress bar forward in small steps while the real progress is unknown.
class SimulatedProgressSetting final : public Asset {
public:
    /// Calls `updateProgress` with values that grow from `startValue` towards `targetValue`, more and more slowly. Stop
    /// the routine when the real progress is known, since it may take very long to reach the target.
    Routine StartAnimation(float startValue, float targetValue, Callback<void(float)> updateProgress) const;

    static void Describe(Fields<SimulatedProgressSetting>& fields);

    /// The number of steps after which the next steps become smaller and the delays between them longer.
    int iterationsBeforeUpdate = 10;
    /// The size of the first steps, as a fraction of the distance from the start to the target. After every
    /// `iterationsBeforeUpdate` steps, it is multiplied by `incrementMultiplier`.
    float incrementBase = 0.01f;
    float incrementMultiplier = 0.9f;
    /// The delay before each of the first steps, in seconds. After every `iterationsBeforeUpdate` steps, it grows by
    /// `iterationDelayIncrement`.
    float iterationDelay = 0.1f;
    float iterationDelayIncrement = 0.025f;
};

} // namespace Pellory
