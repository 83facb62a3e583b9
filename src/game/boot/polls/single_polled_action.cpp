#include "game/boot/polls/single_polled_action.h"

namespace Pellory {

void SinglePolledAction::Execute(Component& host) {
    // If the poll is already running, it runs once more afterwards.
    if (routine && !routine->IsDone())
        shouldRetry = true;
    else
        routine = host.StartRoutine(ExecuteAction());
}

Routine SinglePolledAction::ExecuteAction() {
    do {
        shouldRetry = false;
        isInFlight = true;
        action({this, &SinglePolledAction::OnEnd});
        co_await Until([this] { return !isInFlight; });
        co_await RealSeconds(delay.Current());
    } while (shouldRetry);
}

void SinglePolledAction::OnEnd(bool isAnswered) {
    isInFlight = false;
    if (isAnswered || !isRepeatedUntilAnswered)
        return delay.Reset();
    delay.MoveNext();
    shouldRetry = true;
}

} // namespace Pellory
