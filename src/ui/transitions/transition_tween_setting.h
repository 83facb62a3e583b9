#pragma once

#include "engine/tween/tween.h"

namespace Nuvo {

/// The timing of a view's transition.
struct TransitionTweenSetting {
    /// Starts a tween that hands its progress to `setter`. That may pass 1 on the way.
    Tween To(Callback<void(float)> setter) const;

    static void Describe(Fields<TransitionTweenSetting>& fields);

    Ease easeMethod = Ease::OutBack;
    float duration = 0.35f;
    float overShoot = 1.08f;
    /// Takes the progress and the duration from `curve` instead.
    bool useCurve = false;
    AnimationCurve curve;
};

} // namespace Nuvo
