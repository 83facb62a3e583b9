/*
 * Moves a progress bar to a new value, either at once or with a tween. The overloads of
 * `AnimateProgress` fill in missing settings and end in the first one, which stops the old tween
 * before it creates the next, so the bar keeps at most one. `goal` is kept apart from the
 * displayed fill ratio, and only some of the functions update it.
 */
#include "ui/controls/pellory_progress_bar.h"

#include "engine/tween/tweens.h"
#include "runtime/fields.h"

namespace Nuvo {
namespace {

constexpr float fillTolerance = 0.01f;
constexpr float secondsTolerance = 0.5f;

float SecondsFor(float distance, const PelloryProgressBar::AnimationSettings& settings) {
    // Also keeps the division below from dividing by 0. With a `timingValue` of 2, a distance of
    // 0.5 takes 0.25 seconds if it is speed-based, and 2 seconds otherwise.
    if (settings.timingValue <= 0)
        return 0;
    return settings.isSpeedBased ? std::abs(distance) / settings.timingValue : settings.timingValue;
}

} // namespace

void PelloryProgressBar::SetProgress(float value) {
    goal = value;
    SetFillRatio(value);
    // Comes last, because an `OnKill` callback may destroy this bar, and nothing here uses the bar
    // afterwards.
    CleanupAnimation();
}

void PelloryProgressBar::SetAnimatedProgress(float value) {
    goal = value;
    AnimateProgress(value);
}

Tween PelloryProgressBar::AnimateProgress(float progressRatio, const AnimationSettings& settings,
                                          bool playImmediately) {
    CleanupAnimation();
    // Callers can add an `OnKill` callback to the animation. If it has destroyed this bar, there is nothing to animate.
    if (IsDestroyed())
        return {};
    // The distance starts at the fill ratio that is displayed now, so a speed-based animation that
    // replaces another one takes only the time for the rest of the way.
    const float seconds = SecondsFor(progressRatio - FillRatio(), settings);
    animation =
        Tweens::Property(*this, &ProgressBarImage::FillRatio, &ProgressBarImage::SetFillRatio, progressRatio, seconds);
    animation.WithEase(settings.easing).WithDelay(std::max(settings.delay, 0.0f));
    // `animation` refers to the tween even if it starts paused, so the next call stops it as well.
    return playImmediately ? animation : animation.Pause();
}

Tween PelloryProgressBar::AnimateProgress(float progressRatio, bool playImmediately) {
    return AnimateProgress(progressRatio, animationSettings, playImmediately);
}

Tween PelloryProgressBar::AnimateProgress(float progressRatio, float secondsOrSpeed, bool isSpeedBased,
                                          bool playImmediately) {
    const AnimationSettings settings{animationSettings.delay, secondsOrSpeed, isSpeedBased, animationSettings.easing};
    return AnimateProgress(progressRatio, settings, playImmediately);
}

Tween PelloryProgressBar::AnimateProgress(float initialProgress, float finalProgress, float secondsOrSpeed,
                                          bool isSpeedBased) {
    // A bar within `fillTolerance` of the requested start counts as being there and doesn't jump.
    // At 0.5, for example, a start of 0.505 leaves it in place.
    if (std::abs(initialProgress - FillRatio()) > fillTolerance) {
        // `goal` keeps its old value in this case. The comment on `Progress` warns callers of this.
        SetFillRatio(initialProgress);
    } else {
        // Stores the new goal and keeps the old one for the comparison below.
        const float previousGoal = std::exchange(goal, finalProgress);
        // If the goal stays the same, and the running animation ends after about the requested time, it simply
        // continues.
        if (previousGoal == finalProgress && !isSpeedBased && EndsInAbout(secondsOrSpeed))
            return animation;
    }
    return AnimateProgress(finalProgress, secondsOrSpeed, isSpeedBased, /*playImmediately=*/true);
}

bool PelloryProgressBar::EndsInAbout(float seconds) const {
    // Compares with the time that is left. If 1.5 of 2 seconds have passed, a request for 0.8
    // seconds matches, because it differs by only 0.3. Without an animation, the result is false.
    return animation && std::abs(seconds - (animation.Duration() - animation.Elapsed())) < secondsTolerance;
}

void PelloryProgressBar::AnimationSettings::Describe(Fields<AnimationSettings>& fields) {
    fields.Add("delay", &AnimationSettings::delay)
        .Add("timing", &AnimationSettings::timingValue)
        .Add("speedBased", &AnimationSettings::isSpeedBased)
        .Add("ease", &AnimationSettings::easing);
}

void PelloryProgressBar::Describe(Fields<PelloryProgressBar>& fields) {
    fields.Inherit<ProgressBarImage>().Add("animation", &PelloryProgressBar::animationSettings);
}

} // namespace Nuvo
