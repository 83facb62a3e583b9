#pragma once

#include "game/common/timers/abstract_server_timer_tracker.h"
#include "game/research/records/user_requirement.h"

namespace Pellory {

/// Counts down the time until a requirement level expires. If the level never expires, or has already expired, the
/// timer counts as not started.
class RequirementExpiryTimerTracker : public TimerTrackerOf<UserRequirement, AbstractServerTimerTracker> {
public:
    RequirementExpiryTimerTracker(int64_t id, Ref<UserRequirement> userRequirement)
        : TimerTrackerOf(id, TimerType::REQUIREMENT_EXPIRY, userRequirement) {}

    bool IsStarted() const override;
    int GetDuration() const override;
    int64_t StartTime() const override { return model ? model->lastUpdated : NON_ZERO_NUMBER; }
    int64_t FreeStateTime() const override { return model ? FinishTime() : NON_ZERO_NUMBER; }
    int64_t FinishTime() const override { return model ? model->expiryDate.value_or(NEVER) : NEVER; }

protected:
    bool ShouldNotifyTickObservers(TimerState timerState) const override;
};

} // namespace Pellory
