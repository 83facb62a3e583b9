#include "game/boot/polls/single_polled_action.h"

namespace Pellory {

void SinglePolledAction::Execute(Component& host) {
    if (routine && !routine->IsDone())
        mustRunAgain = true;
    else
        routine = host.StartRoutine(ExecuteAction());
}

Routine SinglePolledAction::ExecuteAction() {
    do {
        mustRunAgain = false;
        isInFlight = true;
        action({this, &SinglePolledAction::OnEnd});
        co_await Until([this] { return !isInFlight; });
        // Waits after a success too, so that repeated calls of `Execute` don't make the poll run too often.
        co_await RealSeconds(delay.Current());
    } while (mustRunAgain);
}

void SinglePolledAction::OnEnd(bool isAnswered) {
    isInFlight = false;
    if (isAnswered || !isRepeatedUntilAnswered)
        return delay.Reset();
    delay.MoveNext();
    mustRunAgain = true;
}

} // namespace Pellory
