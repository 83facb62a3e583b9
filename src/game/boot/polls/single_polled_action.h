#pragma once

#include "engine/scene/component.h"
#include "game/boot/polls/poll_callbacks.h"
#include "net/exponential_backoff.h"

namespace Pellory {

/// A poll of which at most one run is in flight, and at most one more is queued.
class SinglePolledAction : public Object {
public:
    /// It must run its argument when its request has ended, however that is.
    using Action = Callback<void(PollEnd onFinish)>;

    /// One that `isSeenThrough` is repeated until it is answered, be it by a refusal for good.
    SinglePolledAction(Action action, bool isSeenThrough) : action(std::move(action)), isSeenThrough(isSeenThrough) {}

    /// Runs it now, as a routine of `host`, or else once more after the present run.
    void Execute(Component& host);

private:
    Routine ExecuteAction();
    void OnEnd(bool isAnswered);

    Action action;
    bool isSeenThrough;
    /// Real seconds after each run.
    ExponentialBackoff delay{1, 2, 8};
    Handle<RunningRoutine> routine;
    bool isInFlight = false;
    bool shouldRetry = false;
};

} // namespace Pellory
