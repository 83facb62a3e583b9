#pragma once

#include "engine/tween/tween.h"

namespace Nuvo {

/// The duration and easing of a view's transition.
struct TransitionTweenSetting {
    /// Starts a tween that passes the progress of the transition, from 0 to 1, to `setter`. The progress may leave this
    /// range on the way.
    Tween To(Callback<void(float)> setter) const;

    static void Describe(Fields<TransitionTweenSetting>& fields);

    Ease easeMethod = Ease::OutBack;
    float duration = 0.35f;
    float overShoot = 1.08f;
    /// If true, `curve` determines the duration and the easing, and the other fields have no effect.
    bool useCurve = false;
    AnimationCurve curve;
};

} // namespace Nuvo
