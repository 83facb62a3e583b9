/*
 * Keeps one poll listener for each tracked countdown, so that derived classes can start, look up
 * and stop the polls that belong to it.
 */
#include "game/boot/polls/completion_polls.h"

#include "game/common/timers/abstract_timer_tracker.h"

namespace Pellory {

void CompletionPolls::StopObserving() {
    observations.Clear();
    for (const Ref<TimerPollListener>& listener : pollListeners.Values())
        listener->Destroy();
}

Ref<TimerPollListener> CompletionPolls::ListenerOf(const Ref<AbstractTimerTracker>& tracker) const {
    return pollListeners.Get(tracker);
}

void CompletionPolls::Listen(const Ref<AbstractTimerTracker>& tracker, PollCallback callback, PollAttempt attempt,
                             PollCallback callbackOnRemoval) {
    const auto listener = New<TimerPollListener>(tracker, callback, attempt, callbackOnRemoval);
    pollListeners.Set(tracker, listener);
    // Once this callback has run, `ListenerOf` returns null for the tracker again.
    listener->Start({this, [this, tracker] { pollListeners.Remove(tracker); }});
}

} // namespace Pellory
