#include "game/boot/polls/timer_poll_listener.h"

#include "game/common/timers/abstract_timer_tracker.h"

namespace Pellory {

TimerPollListener::TimerPollListener(Ref<AbstractTimerTracker> tracker, PollCallback callback, PollAttempt attempt,
                                     PollCallback callbackOnRemoval)
    : tracker(std::move(tracker)), callback(std::move(callback)), attempt(std::move(attempt)),
      callbackOnRemoval(std::move(callbackOnRemoval)) {}

void TimerPollListener::Start(Callback<> forgetListener) {
    onDestroyed = std::move(forgetListener);
    tracker->ObserveState({this, &TimerPollListener::OnStateUpdate}, /*immediate=*/true);
}

void TimerPollListener::Update(PollCallback newCallback, Ref<Object> newRecord, PollCallback newCallbackOnRemoval) {
    callback = std::move(newCallback);
    attempt.timedRecord = std::move(newRecord);
    callbackOnRemoval = std::move(newCallbackOnRemoval);
    // If the tracker had already finished, and its new finish time has also passed, its state hasn't changed. So it
    // hasn't called `OnStateUpdate`.
    if (tracker->State() == TimerState::STATE_FINISHED && tracker->FinishTime() != polledFinishTime)
        OnStateUpdate(TimerState::STATE_FINISHED);
}

void TimerPollListener::Destroy() {
    tracker->RemoveStateObservation({this, &TimerPollListener::OnStateUpdate});
    onDestroyed();
}

void TimerPollListener::OnStateUpdate(TimerState state) {
    if (state == TimerState::STATE_FINISHED) {
        // With this, `Update` doesn't poll again for the same finish time.
        polledFinishTime = tracker->FinishTime();
        callback(attempt);
    } else if (state == TimerState::STATE_CLEANED) {
        // The tracker has been removed. `Destroy` releases this listener, but its memory is only freed after this
        // function, so the callback can still run.
        Destroy();
        callbackOnRemoval.InvokeIfSet(attempt);
    }
}

} // namespace Pellory
