#pragma once

#include "game/common/records/timer_state.h"
#include "runtime/callback.h"

namespace Pellory {

class AbstractTimerTracker;

/// One attempt to find out whether the server has completed something.
struct PollAttempt {
    /// In seconds.
    static constexpr float MAX_POLL_WAIT = 120;

    /// Returns the next attempt. Its back-off is twice as long, but at most `MAX_POLL_WAIT`.
    PollAttempt Next() const { return {id, timedRecord, std::min(backOff * 2, MAX_POLL_WAIT)}; }

    int64_t id = 0;
    /// The client's record of what was timed, such as a research or a march. Most polls compare it with the store to
    /// find out whether the server has completed the timer. Null for the refresh of errands.
    Ref<Object> timedRecord;
    /// In seconds.
    float backOff = 0;
};

using PollCallback = Callback<void(const PollAttempt& attempt)>;

/// Observes a tracker. Runs one callback when the countdown reaches zero, and another one when the tracker is removed,
/// usually because the server has completed the timer.
class TimerPollListener : public Object {
public:
    TimerPollListener(Ref<AbstractTimerTracker> tracker, PollCallback callback, PollAttempt attempt,
                      PollCallback callbackOnRemoval);

    /// Starts to observe the tracker, and reacts to its current state immediately. `forgetListener` runs when the
    /// observation ends, and must release this listener.
    void Start(Callback<> forgetListener);
    /// Call this when the store has received a new record for the timer. The listener then uses the new callbacks and
    /// the new record. If the timer's finish time has changed and has already passed, runs `newCallback` immediately.
    void Update(PollCallback newCallback, Ref<Object> newRecord, PollCallback newCallbackOnRemoval = {});
    void Destroy();

    const Ref<Object>& Expected() const { return attempt.timedRecord; }

private:
    void OnStateUpdate(TimerState state);

    Ref<AbstractTimerTracker> tracker;
    PollCallback callback;
    PollAttempt attempt;
    PollCallback callbackOnRemoval;
    Callback<> onDestroyed;
    std::optional<int64_t> polledFinishTime;
};

} // namespace Pellory
