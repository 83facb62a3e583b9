#pragma once

#include "engine/scene/component.h"
#include "game/boot/polls/poll_callbacks.h"
#include "net/exponential_backoff.h"

namespace Pellory {

/// A poll of which at most one run is in flight, and at most one more is queued. It is repeated until it succeeds.
class SinglePolledAction : public Object {
public:
    /// It must run its argument when its request has ended, however that is.
    using Action = Callback<void(PollEnd onFinish)>;

    explicit SinglePolledAction(Action action) : action(std::move(action)) {}

    /// Runs it now, as a routine of `host`, or else once more after the present run.
    void Execute(Component& host);

private:
    Routine ExecuteAction();
    void OnEnd(bool hasArrived);

    Action action;
    /// Real seconds after each run.
    ExponentialBackoff delay{1, 2, 8};
    Handle<RunningRoutine> routine;
    bool isInFlight = false;
    bool shouldRetry = false;
};

} // namespace Pellory
