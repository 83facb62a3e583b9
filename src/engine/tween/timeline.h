#pragma once

#include "engine/tween/tween.h"

#include <cmath>

namespace Engine {

/// The animation to which a `Tween` refers. This class handles the timing, the loops and the callbacks, and its
/// subclasses show a given moment of the animation. Any callback may end the animation, so callers must hold a `Ref` to
/// it.
class Timeline : public Object {
public:
    /// `Scrub` shows a moment of the animation, but runs neither `onLoop` nor `onComplete`. `Play` runs all callbacks
    /// that are due on the way, and can complete the animation.
    enum class Motion { Play, Scrub };

    /// A tolerance in seconds, because the lengths of the frames never add up exactly. Without it, something could
    /// happen one frame too late.
    static constexpr double roundingTolerance = 1e-5;

    bool IsAlive() const { return !IsExpired(); }
    bool IsComplete() const { return isComplete; }
    double Elapsed() const { return std::fmax(elapsed, 0.0); }
    double Length() const;

    void SetTarget(const Object& object);
    bool HasTarget(const Object& object) const;
    /// Whether the animation must end because its target is gone.
    virtual bool IsTargetGone() const;

    /// Plays the animation for the length of one frame.
    void Advance();
    void GoTo(double time);
    void Complete();
    void Kill(Completing completing = Completing::No);
    /// Ends the animation without running any callback.
    virtual void Discard();

    /// Moves the animation to `time`, in seconds since the start of its first repetition.
    void Seek(double time, Motion motion);
    /// Moves the animation back to the moment before its start. `onStart` isn't called again when it continues.
    void ReturnToStart();

    /// The easing of each repetition. If it isn't set, the progress is linear.
    std::function<float(float)> ease;
    double delay = 0;
    int repetitions = 1;
    LoopType loopType = LoopType::Restart;
    TimeBase timeBase = TimeBase::Game;
    std::string id;
    bool isPaused = false;
    /// Whether this is a step of a sequence. It then moves only with the sequence.
    bool isPartOfSequence = false;

    Callback<> onStart;
    Callback<> onUpdate;
    Callback<> onLoop;
    Callback<> onComplete;
    Callback<> onKill;

protected:
    /// Shows one moment of the animation. `progress` is the position within one repetition, and normally goes from 0 to
    /// 1. The easing has already been applied to it, and can exceed this range.
    virtual void Show(float progress, Motion motion) = 0;
    /// Undoes the changes that the animation has made. By default, this shows its first moment.
    virtual void UndoChanges() { Show(0, Motion::Scrub); }
    virtual void KillSteps() {}

    /// Returns a number that increases whenever the animation is moved, and when the animation ends. If it has changed
    /// during a callback, the callback has moved or ended the animation.
    uint32_t Revision() const { return revision; }
    void Call(const Callback<>& callback) const;

    double repetitionLength = 0;

private:
    static constexpr double beforeStart = -1;

    /// Lets a running `Seek` notice that the animation was moved or has ended.
    void InterruptSeek() { ++revision; }
    bool IsEndless() const { return repetitions == Tween::forever; }
    int64_t RepetitionAt(double time) const;
    void ShowRepetition(double elapsedFraction, Motion motion);
    /// Finishes all repetitions before the one with the index `wantedRepetition`. Returns false if the animation was
    /// moved or has ended meanwhile.
    bool PlayRepetitionsUpTo(int64_t wantedRepetition);
    void Finish();

    Handle<const Object> target;
    double elapsed = beforeStart;
    int64_t currentRepetition = 0;
    uint32_t revision = 0;
    bool hasStarted = false;
    bool isComplete = false;
    /// Whether `onUpdate` is running. If this callback completes the tween, it must not be called again.
    bool isInUpdate = false;
};

} // namespace Engine
