#pragma once

#include "game/boot/polls/timer_poll_listener.h"
#include "observation/observation_set.h"
#include "runtime/dictionary.h"

namespace Pellory {

/// Base of what turns finished countdowns into polls: the client counts down, but only the server completes.
class CompletionPolls : public Object {
public:
    /// Listens to the countdowns that there are, and to those that come.
    virtual void StartObserving() = 0;
    void StopObserving();

protected:
    /// Null when the countdown has none.
    Ref<TimerPollListener> ListenerOf(const Ref<AbstractTimerTracker>& tracker) const;
    void Listen(const Ref<AbstractTimerTracker>& tracker, PollCallback callback, PollAttempt attempt,
                PollCallback callbackOnClean = {});

    ObservationSet observations;

private:
    Dictionary<Ref<AbstractTimerTracker>, Ref<TimerPollListener>> pollListeners;
};

} // namespace Pellory
