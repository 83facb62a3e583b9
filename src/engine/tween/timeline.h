#pragma once

#include "engine/tween/tween.h"

#include <cmath>

namespace Engine {

/// What a `Tween` refers to: the timing, loops and callbacks of one animation. A subclass shows one
/// pass of it. Whoever calls it holds a `Ref`, since any callback may end it.
class Timeline : public Object {
public:
    /// Scrubbing only shows; playing also calls back and completes.
    enum class Motion { Play, Scrub };

    /// Keeps sums of frame lengths from missing a round moment by a frame.
    static constexpr double slack = 1e-5;

    bool IsAlive() const { return !IsExpired(); }
    bool IsComplete() const { return isComplete; }
    double Elapsed() const { return std::fmax(elapsed, 0.0); }
    double Length() const;

    void SetTarget(const Object& object);
    bool HasTarget(const Object& object) const;
    /// Whether what it animates is gone.
    virtual bool IsOrphaned() const;

    /// One frame's worth.
    void Advance();
    void GoTo(double time);
    void Complete();
    void Kill(Completing completing = Completing::No);
    /// Ends it without a callback.
    virtual void Discard();

    /// Moves to a time counted over all passes. A negative one is before it began.
    void Seek(double time, Motion motion);

    /// Linear when unset.
    std::function<float(float)> ease;
    double delay = 0;
    int passes = 1;
    LoopType loopType = LoopType::Restart;
    TimeBase timeBase = TimeBase::Game;
    std::string id;
    bool isPaused = false;
    /// It belongs to a sequence, which moves it.
    bool isStep = false;

    Callback<> onStart;
    Callback<> onUpdate;
    Callback<> onLoop;
    Callback<> onComplete;
    Callback<> onKill;

protected:
    /// Shows a pass at a fraction of its length, already eased.
    virtual void Show(float progress, Motion motion) = 0;
    /// Goes back to before the pass began.
    virtual void Rewind() { Show(0, Motion::Scrub); }
    virtual void KillSteps() {}

    /// Rises with each seek and when it ends. After a callback, a change tells a seek that is under
    /// way that it has been overtaken.
    uint32_t Revision() const { return revision; }
    void Call(const Callback<>& callback) const;

    double passLength = 0;

private:
    bool IsEndless() const { return passes == Tween::forever; }
    int64_t PassAt(double time) const;
    void ShowPass(double fraction, Motion motion);
    /// False when a callback overtook it.
    bool PlayPassesUpTo(int64_t wanted);
    void Finish();

    Handle<const Object> target;
    double elapsed = -1;
    int64_t pass = 0;
    uint32_t revision = 0;
    bool hasStarted = false;
    bool isComplete = false;
    /// So that an `onUpdate` which completes the tween is not called without end.
    bool isInUpdate = false;
};

} // namespace Engine
