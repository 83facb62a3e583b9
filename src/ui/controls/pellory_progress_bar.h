#pragma once

#include "engine/tween/tween.h"
#include "ui/graphics/progress_bar_image.h"

namespace Nuvo {

/// A progress bar that can animate its changes. A new animation stops the previous one.
class PelloryProgressBar : public ProgressBarImage {
public:
    struct AnimationSettings {
        float delay = 0;
        /// The duration in seconds. If `isSpeedBased` is true, it is the speed instead, in lengths of the bar per
        /// second.
        float timingValue = 2;
        bool isSpeedBased = true;
        Ease easing = Ease::Linear;

        static void Describe(Fields<AnimationSettings>& fields);
    };

    /// The progress that was set last. The bar may still be moving towards it. Don't rely on this value after
    /// `AnimateProgress`, which doesn't always update it.
    float Progress() const { return goal; }
    /// Shows the progress immediately, and stops the current animation.
    void SetProgress(float value);
    float AnimatedProgress() const { return goal; }
    void SetAnimatedProgress(float value);

    // The next three functions animate the bar from its current state to `progressRatio`. Settings that aren't passed
    // are taken from `animationSettings`.

    Tween AnimateProgress(float progressRatio, const AnimationSettings& settings, bool playImmediately = true);
    Tween AnimateProgress(float progressRatio, bool playImmediately = true);
    Tween AnimateProgress(float progressRatio, float secondsOrSpeed, bool isSpeedBased, bool playImmediately);

    /// Animates the bar from `initialProgress` to `finalProgress`. If the current animation already does this, and ends
    /// after about `secondsOrSpeed` seconds, it can simply continue. If `isSpeedBased` is true, it never continues.
    Tween AnimateProgress(float initialProgress, float finalProgress, float secondsOrSpeed, bool isSpeedBased);

    void CleanupAnimation() { animation.Kill(); }

    static void Describe(Fields<PelloryProgressBar>& fields);

protected:
    void OnCreate() override { goal = FillRatio(); }

private:
    bool EndsInAbout(float seconds) const;

    AnimationSettings animationSettings;
    float goal = 1;
    Tween animation;
};

} // namespace Nuvo
