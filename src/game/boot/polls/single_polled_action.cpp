#include "game/boot/polls/single_polled_action.h"

namespace Pellory {

void SinglePolledAction::Execute(Component& host) {
    if (routine && !routine->IsDone())
        shouldRetry = true;
    else
        routine = host.StartRoutine(ExecuteAction());
}

Routine SinglePolledAction::ExecuteAction() {
    do {
        shouldRetry = false;
        isInFlight = true;
        action({this, [this] { isInFlight = false; }});
        co_await Until([this] { return !isInFlight; });
        co_await RealSeconds(delayBetweenRetries);
    } while (shouldRetry);
}

} // namespace Pellory
