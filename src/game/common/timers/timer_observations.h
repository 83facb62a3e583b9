#pragma once

#include "game/common/records/timer_state.h"
#include "observation/observation_set.h"

namespace Pellory {

class AbstractTimerTracker;

/// Observes timers through an `ObservationSet`, which then ends the observation with its others.
class TimerObservations {
public:
    /// The game's tick, once a second: `observations.Observe(TimerObservations::Ticks, {this, &Hud::OnTick})`.
    static Callback<> Ticks(const ObserverCallback<>& callback);
    static void ObserveState(ObservationSet& observations, AbstractTimerTracker& tracker,
                             const ObserverCallback<TimerState>& callback, bool immediate = false);
};

} // namespace Pellory
