#pragma once

#include "engine/assets/asset.h"
#include "engine/frame/routine.h"
#include "runtime/fields_fwd.h"

namespace Pellory {

/// Keeps a bar creeping while real progress comes in jumps.
class SimulatedProgressSetting final : public Asset {
public:
    /// Reports values towards the target in steps that shrink and slow down. With the defaults it all but
    /// never arrives, so stop it when there is a new target.
    Routine StartAnimation(float startValue, float targetValue, Callback<void(float)> updateProgress) const;

    static void Describe(Fields<SimulatedProgressSetting>& fields);

    /// The steps of one pass, which are equal.
    int iterationsBeforeUpdate = 10;
    /// The first step's share of the distance, and what each pass multiplies it by.
    float incrementBase = 0.01f;
    float incrementMultiplier = 0.9f;
    /// The seconds before a step, and what each pass adds to them.
    float iterationDelay = 0.1f;
    float iterationDelayIncrement = 0.025f;
};

} // namespace Pellory
