#pragma once

#include "engine/tween/tween.h"
#include "ui/graphics/progress_bar_image.h"

namespace Nuvo {

/// A bar that can glide to its progress. A new animation ends the one before.
class PelloryProgressBar : public ProgressBarImage {
public:
    struct AnimationSettings {
        float delay = 0;
        /// Seconds, or when speed based, whole bars a second.
        float timingValue = 2;
        bool isSpeedBased = true;
        Ease easing = Ease::Linear;

        static void Describe(Fields<AnimationSettings>& fields);
    };

    /// What was last asked for, which the fill may not have reached.
    float Progress() const { return progress; }
    /// Shows it at once.
    void SetProgress(float value);
    float AnimatedProgress() const { return progress; }
    void SetAnimatedProgress(float value);

    // From the present fill. What is not given comes from its own settings.

    Tween AnimateProgress(float progressRatio, const AnimationSettings& settings, bool playImmediately = true);
    Tween AnimateProgress(float progressRatio, bool playImmediately = true);
    Tween AnimateProgress(float progressRatio, float timingValue, bool isSpeedBased, bool playImmediately);

    /// Jumps to `initialProgress` unless the fill is near it. A timed animation that is already on its
    /// way to `finalProgress`, and due at about the same moment, is kept.
    Tween AnimateProgress(float initialProgress, float finalProgress, float timingValue, bool isSpeedBased);

    void CleanupAnimation() { progressTween.Kill(); }

    static void Describe(Fields<PelloryProgressBar>& fields);

protected:
    void OnCreate() override { progress = FillRatio(); }

private:
    bool EndsInAbout(float seconds) const;

    AnimationSettings animationSettings;
    float progress = 1;
    Tween progressTween;
};

} // namespace Nuvo
