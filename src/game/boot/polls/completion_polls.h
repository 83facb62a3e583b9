#pragma once

#include "game/boot/polls/timer_poll_listener.h"
#include "observation/observation_set.h"
#include "runtime/dictionary.h"

namespace Pellory {

/// Base of the classes that poll the server when a countdown has finished. The client counts down, but only the server
/// can complete a timer.
class CompletionPolls : public Object {
public:
    /// Starts to observe certain countdowns, including those that begin later. When one of them ends, the derived class
    /// polls the server.
    virtual void StartObserving() = 0;
    void StopObserving();

protected:
    /// Returns the listener of this countdown, or null.
    Ref<TimerPollListener> ListenerOf(const Ref<AbstractTimerTracker>& tracker) const;
    void Listen(const Ref<AbstractTimerTracker>& tracker, PollCallback callback, PollAttempt attempt,
                PollCallback callbackOnRemoval = {});

    ObservationSet observations;

private:
    Dictionary<Ref<AbstractTimerTracker>, Ref<TimerPollListener>> pollListeners;
};

} // namespace Pellory
