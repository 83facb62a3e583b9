#pragma once

#include "game/common/records/timer_state.h"
#include "observation/observation_set.h"

namespace Pellory {

class AbstractTimerTracker;

/// Observes timers by means of an `ObservationSet`. Clearing the set ends the observation.
class TimerObservations {
public:
    /// A source that notifies observers once a second. Use it like this:
    /// `observations.Observe(TimerObservations::Ticks, {this, &Hud::OnTick})`.
    static Callback<> Ticks(const ObserverCallback<>& callback);
    static void ObserveState(ObservationSet& observations, AbstractTimerTracker& tracker,
                             const ObserverCallback<TimerState>& callback, bool immediate = false);
};

} // namespace Pellory
