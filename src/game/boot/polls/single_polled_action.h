#pragma once

#include "engine/scene/component.h"

namespace Pellory {

/// A poll of which at most one run is in flight, and at most one more is queued.
class SinglePolledAction : public Object {
public:
    /// It must run its argument when its request has ended, however that is.
    using Action = Callback<void(Completion<> onFinish)>;

    /// Real seconds after each run.
    static constexpr double delayBetweenRetries = 1;

    explicit SinglePolledAction(Action action) : action(std::move(action)) {}

    /// Runs it now, as a routine of `host`, or else once more after the present run.
    void Execute(Component& host);

private:
    Routine ExecuteAction();

    Action action;
    Handle<RunningRoutine> routine;
    bool isInFlight = false;
    bool shouldRetry = false;
};

} // namespace Pellory
