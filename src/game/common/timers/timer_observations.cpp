#include "game/common/timers/timer_observations.h"

#include "game/common/timers/abstract_timer_tracker.h"
#include "game/common/timers/timer_tracking_controller.h"

namespace Pellory {

Callback<> TimerObservations::Ticks(const ObserverCallback<>& callback) {
    TimerTrackingController& timers = TimerTrackingController::Instance();
    timers.ObserveTicks(callback);
    return {&timers, [&timers, callback] { timers.RemoveTickObservation(callback); }};
}

void TimerObservations::ObserveState(ObservationSet& observations, AbstractTimerTracker& tracker,
                                     const ObserverCallback<TimerState>& callback, bool immediate) {
    // Adds the observation to the set first, because an immediate callback may already clear the set.
    observations.Add({&tracker, [&tracker, callback] { tracker.RemoveStateObservation(callback); }});
    tracker.ObserveState(callback, immediate);
}

} // namespace Pellory
