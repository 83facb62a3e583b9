#include "game/research/model/requirement_expiry_timer_tracker.h"

#include "game/research/model/user_requirement_extension.h"

namespace Pellory {

bool RequirementExpiryTimerTracker::IsStarted() const {
    return model && UserRequirementExtension::CanExpire(*model);
}

int RequirementExpiryTimerTracker::GetDuration() const {
    return IsStarted() ? SecondsBetween(StartTime(), FinishTime()) : NON_ZERO_NUMBER;
}

// Returns true even if the timer has finished, because timers finish up to a second early. So the observers are
// notified again when the requirement has really expired.
bool RequirementExpiryTimerTracker::ShouldNotifyTickObservers(TimerState timerState) const {
    return State() == TimerState::STATE_FINISHED || TimerTrackerOf::ShouldNotifyTickObservers(timerState);
}

} // namespace Pellory
