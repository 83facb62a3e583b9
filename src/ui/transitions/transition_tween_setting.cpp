/*
 * Starts the tween for a transition, driven either by an easing method or by a curve.
 */
#include "ui/transitions/transition_tween_setting.h"

#include "engine/tween/tweens.h"
#include "runtime/fields.h"

namespace Nuvo {

Tween TransitionTweenSetting::To(Callback<void(float)> setter) const {
    if (!useCurve)
        return Tweens::Between(0.0f, 1.0f, duration, std::move(setter)).WithEase(easeMethod, overShoot);
    // The curve is captured by value, so the running tween doesn't depend on this setting. The
    // tweened number is the time on the curve: one lasting 0.5 seconds is evaluated from 0 to 0.5,
    // and the result is the progress.
    const auto follow = [curve = curve, setter](float time) { setter(curve.Evaluate(time)); };
    return Tweens::Between(0.0f, curve.Duration(), curve.Duration(), follow);
}

void TransitionTweenSetting::Describe(Fields<TransitionTweenSetting>& fields) {
    fields.Add("easeMethod", &TransitionTweenSetting::easeMethod)
        .Add("duration", &TransitionTweenSetting::duration)
        .Add("overShoot", &TransitionTweenSetting::overShoot)
        .Add("useCurve", &TransitionTweenSetting::useCurve)
        .Add("curve", &TransitionTweenSetting::curve);
}

} // namespace Nuvo
