#pragma once

#include "engine/tween/tween.h"

namespace Pellory {

/// The timing of one animation, as data gives it.
struct TimedCurve {
    /// Gives a tween of this duration the curve and the delay.
    Tween Shape(const Tween& tween) const { return tween.WithEase(curve).WithDelay(delay); }

    static void Describe(Fields<TimedCurve>& fields);

    float duration = 0;
    float delay = 0;
    AnimationCurve curve = AnimationCurve::Linear();
};

} // namespace Pellory
