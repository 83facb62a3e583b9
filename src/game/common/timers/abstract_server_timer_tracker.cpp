#include "game/common/timers/abstract_server_timer_tracker.h"

#include "game/common/timers/timer_tracking_controller.h"
#include "game/core/stores/time_sync_store.h"
#include "runtime/numeric.h"

#include <algorithm>

namespace Pellory {

int64_t AbstractServerTimerTracker::StartTime() const {
    return WrappingSubtract<int64_t>(FinishTime(), GetDuration());
}

int AbstractServerTimerTracker::GetTimeToStart() const {
    return std::max(0, SaturatingCast<int>(StartTime() - TimeSyncStore::Instance().CurrentServerTimestamp()));
}

bool AbstractServerTimerTracker::IsStarted() const {
    return TimeSyncStore::Instance().CurrentServerTimestamp() >= StartTime();
}

bool AbstractServerTimerTracker::SetState(TimerState newState) {
    const bool changed = AbstractTimerTracker::SetState(newState);
    // `stateTimer` is the callback that this function has scheduled last.
    TimerTrackingController* controller = stateTimer ? TimerTrackingController::TryInstance() : nullptr;
    if (controller)
        controller->CancelScheduledCallback(std::exchange(stateTimer, nullptr));
    // The tracker may receive no ticks before the start, so a scheduled callback updates its state at the start. Until
    // then, the state can be `STATE_INDEFINITE` instead of `STATE_UNSTARTED`.
    const bool mayStartLater =
        (State() == TimerState::STATE_UNSTARTED || State() == TimerState::STATE_INDEFINITE) && !IsStarted();
    if (mayStartLater) {
        stateTimer = TimerTrackingController::Instance().ScheduleCallback(
            {this, &AbstractServerTimerTracker::OnStartDue}, StartTime());
    }
    return changed;
}

} // namespace Pellory
