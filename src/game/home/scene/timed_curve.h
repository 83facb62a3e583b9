#pragma once

#include "engine/tween/tween.h"

namespace Pellory {

/// The timing of one animation. The duration and the delay are in seconds.
struct TimedCurve {
    /// Applies the curve and the delay to `tween`. The tween must already have the duration.
    Tween ApplyTo(const Tween& tween) const { return tween.WithEase(curve).WithDelay(delay); }

    static void Describe(Fields<TimedCurve>& fields);

    float duration = 0;
    float delay = 0;
    AnimationCurve curve = AnimationCurve::Linear();
};

} // namespace Pellory
