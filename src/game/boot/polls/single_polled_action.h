#pragma once

#include "engine/scene/component.h"
#include "game/boot/polls/poll_callbacks.h"
#include "net/exponential_backoff.h"

namespace Pellory {

/// A poll that never runs twice at the same time. If it is requested while it is running, it runs once more afterwards.
class SinglePolledAction : public Object {
public:
    /// The function that makes the request. It must run `onFinish` when the request has ended, whether it succeeded or
    /// failed.
    using Action = Callback<void(PollEnd onFinish)>;

    /// If `isRepeatedUntilAnswered` is true, the poll is repeated until the server answers it or refuses it for good.
    SinglePolledAction(Action action, bool isRepeatedUntilAnswered)
        : action(std::move(action)), isRepeatedUntilAnswered(isRepeatedUntilAnswered) {}

    /// Runs the poll now, as a routine of `host`. If it is already running, it runs once more afterwards.
    void Execute(Component& host);

private:
    Routine ExecuteAction();
    void OnEnd(bool isAnswered);

    Action action;
    bool isRepeatedUntilAnswered;
    /// How many seconds to wait after each run, in real time.
    ExponentialBackoff delay{1, 2, 8};
    Handle<RunningRoutine> routine;
    bool isInFlight = false;
    bool mustRunAgain = false;
};

} // namespace Pellory
