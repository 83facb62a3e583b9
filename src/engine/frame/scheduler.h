#pragma once

#include "engine/frame/deadline.h"
#include "runtime/callback.h"

namespace Engine {

/// A call that `Scheduler` will make. Hold it by `Handle`, which reads as null once the call has
/// been made, was cancelled or has lost its owner.
class ScheduledCall : public Object {
public:
    void Cancel() { Expire(); }

private:
    friend class Scheduler;

    Callback<> callback;
    Deadline deadline;
    /// Negative for a single call.
    double period = -1;
};

/// Delayed and repeating calls, made after the updates of a frame, the earliest first, and never
/// inside the call that asks for them. They end with the callback's owner.
class Scheduler {
public:
    static Handle<ScheduledCall> After(double seconds, Callback<> callback, TimeBase base = TimeBase::Game);

    /// At most once a frame; calls missed during a long frame are not made up.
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
