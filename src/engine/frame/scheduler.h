#pragma once

#include "engine/frame/deadline.h"
#include "runtime/callback.h"

namespace Engine {

/// A function that the `Scheduler` will run later. A `Handle` to this object becomes null when the function begins its
/// last run, is cancelled or loses its owner.
class ScheduledCall : public Object {
public:
    void Cancel() { Expire(); }

private:
    friend class Scheduler;

    bool IsCancelled() const { return IsExpired(); }

    Callback<> callback;
    Deadline deadline;
    /// The time between two runs, in seconds. Negative if the function runs only once.
    double period = -1;
};

/// Runs callbacks later, either once or repeatedly. They run after the updates of a frame, so even a callback without a
/// delay doesn't run immediately. A callback no longer runs when its owner is gone.
class Scheduler {
public:
    static Handle<ScheduledCall> After(double seconds, Callback<> callback, TimeBase base = TimeBase::Game);

    /// Runs a callback repeatedly, but at most once in each frame, even if it was due several times during a long
    /// frame.
    static Handle<ScheduledCall> Repeat(double firstDelay, double period, Callback<> callback,
                                        TimeBase base = TimeBase::Game);

    static bool IsScheduled(const Callback<>& callback);
    static void Cancel(const Callback<>& callback);

private:
    friend class FrameLoop;

    static void RunDue();
    static void Reset();
};

} // namespace Engine
