#pragma once

#include "engine/frame/deadline.h"
#include "engine/math/animation_curve.h"
#include "runtime/callback.h"

namespace Engine {

class Timeline;

NAMED_ENUM(LoopType, Restart, Yoyo);

/// Whether a tween that is killed first jumps to its end and completes.
enum class Completing { No, Yes };

/// Refers to an animation that `Tweens` started. It plays by itself from the next tween phase of a
/// frame, whether or not anyone keeps this. Once it has ended, or when it refers to nothing, this
/// reads as false and every call does nothing, so `fade.Kill()` needs no test.
///
///     fade = Tweens::Fade(*group, 0, 0.3f).WithEase(Ease::InSine).OnComplete({this, &Toast::Hide});
///
/// Its callbacks come in the order in which they are declared below. They run inside the call that
/// causes them and may start, complete or kill any tween; what they throw is logged.
class Tween {
public:
    static constexpr int forever = -1;

    Tween() = default;

    /// Still true in its `OnComplete`, no longer in its `OnKill`.
    explicit operator bool() const { return static_cast<bool>(timeline); }
    bool operator==(const Tween&) const = default;

    // Settings, to be made before it plays or joins a sequence

    /// Out-quad unless set; for sequences, punches, shakes and jumps, linear.
    Tween WithEase(Ease ease, float overshoot = defaultOvershoot) const;
    /// The whole curve is stretched over each pass. An empty one changes nothing.
    Tween WithEase(const AnimationCurve& curve) const;
    /// Before the first pass only. A property's start value is read after it.
    Tween WithDelay(float seconds) const;
    Tween WithLoops(int passes, LoopType type = LoopType::Restart) const;
    Tween WithId(std::string id) const;
    /// What `Tweens::KillAllOf` finds it by. It is killed when that is gone or destroyed.
    Tween WithTarget(const Object& target) const;
    /// Ignores the time scale.
    Tween InRealTime() const;

    /// Once, when the delay is over.
    Tween OnStart(Callback<> callback) const;
    Tween OnUpdate(Callback<> callback) const;
    /// At the end of every pass, the last one too.
    Tween OnLoop(Callback<> callback) const;
    Tween OnComplete(Callback<> callback) const;
    /// When it ends, whether it completed, was killed or lost its target.
    Tween OnKill(Callback<> callback) const;

    // Control. A step of a sequence follows its sequence, and can only be killed.

    Tween Play() const;
    Tween Pause() const;
    /// Shows it at a time counted over all passes, skipping the delay, and leaves it paused or
    /// playing as it was. Whatever was due to be called by then is called when it next plays.
    Tween GoTo(double seconds) const;
    /// Jumps to the end, with every callback on the way. An endless tween is left alone.
    void Complete() const;
    void Kill(Completing completing = Completing::No) const;

    /// Of all passes, without the delay; infinite for an endless one, and 0 once it has ended.
    float Duration() const;
    float Elapsed() const;

protected:
    friend class Sequence;
    friend class Tweens;

    /// Starts it.
    explicit Tween(const Ref<Timeline>& started);

    Handle<Timeline> timeline;
};

} // namespace Engine
