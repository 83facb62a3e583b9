#pragma once

#include "game/common/records/timer_state.h"
#include "runtime/callback.h"

namespace Pellory {

class AbstractTimerTracker;

/// One try at learning that the server has completed something.
struct PollAttempt {
    /// Seconds.
    static constexpr float MAX_POLL_WAIT = 120;

    /// The same with twice the back-off, up to the limit.
    PollAttempt Next() const { return {id, expected, std::min(backOff * 2, MAX_POLL_WAIT)}; }

    int64_t id = 0;
    /// The record whose completion is awaited.
    Ref<Object> expected;
    /// Seconds.
    float backOff = 0;
};

using PollCallback = Callback<void(const PollAttempt& attempt)>;

/// Polls when a countdown finishes, and again when it is cleaned. It listens for as long as it lives.
class TimerPollListener : public Object {
public:
    TimerPollListener(Ref<AbstractTimerTracker> tracker, PollCallback callback, PollAttempt attempt,
                      PollCallback callbackOnClean);

    /// Reacts to the present state at once. `forgetListener` is to drop it once its countdown is cleaned.
    void Start(Callback<> forgetListener);
    /// Polls only for a finish that it has not heard of: a transaction can hold one back, and one that was put off may
    /// have come by then.
    void Update(PollCallback newCallback, Ref<Object> expected, PollCallback newCallbackOnClean = {});
    void Destroy();

    const Ref<Object>& Expected() const { return attempt.expected; }

private:
    void OnStateUpdate(TimerState state);

    Ref<AbstractTimerTracker> tracker;
    PollCallback callback;
    PollAttempt attempt;
    PollCallback callbackOnClean;
    Callback<> forget;
    std::optional<int64_t> polledFinish;
};

} // namespace Pellory
