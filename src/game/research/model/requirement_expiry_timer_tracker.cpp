#include "game/research/model/requirement_expiry_timer_tracker.h"

#include "game/research/model/user_requirement_extension.h"

namespace Pellory {

bool RequirementExpiryTimerTracker::IsStarted() const {
    return model && UserRequirementExtension::CanExpire(*model);
}

int RequirementExpiryTimerTracker::GetDuration() const {
    return IsStarted() ? SecondsBetween(StartTime(), FinishTime()) : NON_ZERO_NUMBER;
}

// A timer counts as finished up to a second early, so one more tick is needed to notice that the level has expired.
bool RequirementExpiryTimerTracker::ShouldNotifyTickObservers(TimerState timerState) const {
    return State() == TimerState::STATE_FINISHED || TimerTrackerOf::ShouldNotifyTickObservers(timerState);
}

} // namespace Pellory
