#pragma once

#include "engine/frame/deadline.h"
#include "engine/math/animation_curve.h"
#include "runtime/callback.h"

namespace Engine {

class Timeline;

NAMED_ENUM(LoopType, Restart, Yoyo);

/// Whether a tween jumps to its end and completes before it is killed.
enum class Completing { No, Yes };

/// Refers to an animation that `Tweens` has started. The animation plays even if no code keeps this object. After the
/// animation has ended, this object converts to false and its functions do nothing, so `fade.Kill()` needs no check.
///
///     fade = Tweens::Fade(*group, 0, 0.3f).WithEase(Ease::InSine).OnComplete({this, &Toast::Hide});
///
/// The callbacks may start, complete or kill any tween. If a callback throws, the error is logged.
class Tween {
public:
    static constexpr int forever = -1;

    Tween() = default;

    /// True until the animation ends. It is still true during `OnComplete`, but no longer during `OnKill`.
    explicit operator bool() const { return static_cast<bool>(timeline); }
    bool operator==(const Tween&) const = default;

    // These functions change settings. Call them right after creating the tween, before it plays or is added to a
    // sequence.

    /// Sets the easing. The default is `OutQuad`. For sequences, punches, shakes and jumps, it is `Linear`.
    Tween WithEase(Ease ease, float overshoot = defaultOvershoot) const;
    /// Uses a curve as the easing. The curve is stretched to the length of each repetition. An empty curve has no
    /// effect.
    Tween WithEase(const AnimationCurve& curve) const;
    /// Sets a delay before the first repetition. If the tween starts from the current value of a property, it reads
    /// this value after the delay.
    Tween WithDelay(float seconds) const;
    Tween WithLoops(int repetitions, LoopType type = LoopType::Restart) const;
    Tween WithId(std::string id) const;
    /// Sets the object by which `Tweens::KillAllOf` finds the tween. The tween is killed when this object no longer
    /// exists.
    Tween WithTarget(const Object& target) const;
    /// Makes the tween follow real time, so that the time scale doesn't affect it.
    Tween InRealTime() const;

    /// The callback runs once, when the tween starts after its delay.
    Tween OnStart(Callback<> callback) const;
    Tween OnUpdate(Callback<> callback) const;
    /// The callback runs at the end of each repetition, including the last one.
    Tween OnLoop(Callback<> callback) const;
    Tween OnComplete(Callback<> callback) const;
    /// The callback runs when the tween ends, because it has completed, was killed or has lost its target. Completing
    /// doesn't end a step of a sequence, but the end of the sequence does.
    Tween OnKill(Callback<> callback) const;

    // These functions control the tween. Only `Kill` has an effect on a step of a sequence, since the step moves with
    // its sequence.

    Tween Play() const;
    Tween Pause() const;
    /// Jumps to a moment of the animation, in seconds since the start of the first repetition. This skips the delay,
    /// and `OnLoop` doesn't run for skipped repetitions. `OnComplete` and callbacks of a sequence don't run until the
    /// tween plays next.
    Tween GoTo(double seconds) const;
    /// Jumps to the end, and runs all callbacks on the way. Does nothing for an endless tween.
    void Complete() const;
    void Kill(Completing completing = Completing::No) const;

    /// Returns the length of all repetitions in seconds, without the delay. This is infinite for an endless tween, and
    /// 0 for one that has ended.
    float Duration() const;
    float Elapsed() const;

protected:
    friend class Sequence;
    friend class Tweens;

    /// Creates a `Tween` for the animation `started`, and makes the `TweenPlayer` play it.
    explicit Tween(const Ref<Timeline>& started);

    Handle<Timeline> timeline;
};

} // namespace Engine
