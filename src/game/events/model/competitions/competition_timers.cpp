/*
 * Tells the trackers of a competition's phases how long they last, when they report ticks and
 * whether an instance is in their phase.
 */
#include "game/events/model/competitions/competition_timers.h"

namespace Pellory {

int CompetitionPhaseTimerTracker::GetDuration() const {
    // Without an instance, the start and finish are mere placeholders, so their difference would
    // mean nothing.
    return model ? SecondsBetween(StartTime(), FinishTime()) : NON_ZERO_NUMBER;
}

bool CompetitionPhaseTimerTracker::ShouldNotifyTickObservers(TimerState timerState) const {
    const bool isOutsidePhase = State() == TimerState::STATE_UNSTARTED || State() == TimerState::STATE_FINISHED;
    // False for the cooldown, so that the base class alone decides there. The other trackers
    // notify while unstarted or finished, whatever the base class says.
    const bool ticksOutsidePhase = GetTimerType() != TimerType::COMPETITION_COOLDOWN;
    return (isOutsidePhase && ticksOutsidePhase) || TimerTrackerOf::ShouldNotifyTickObservers(timerState);
}

bool UpcomingCompetitionTimerTracker::IsCurrent(const CompetitionInstance& instance) {
    return CompetitionInstanceExtension::IsVisible(instance) && !CompetitionInstanceExtension::HasStarted(instance);
}

bool CompetitionTimerTracker::IsCurrent(const CompetitionInstance& instance) {
    return CompetitionInstanceExtension::IsRunning(instance);
}

bool CompetitionCooldownTimerTracker::IsCurrent(const CompetitionInstance& instance) {
    return CompetitionInstanceExtension::IsInCooldown(instance);
}

bool CompetitionRewardTimerTracker::IsCurrent(const CompetitionInstance& instance) {
    return CompetitionInstanceExtension::HasEnded(instance) && !CompetitionInstanceExtension::HasExpired(instance);
}

} // namespace Pellory
