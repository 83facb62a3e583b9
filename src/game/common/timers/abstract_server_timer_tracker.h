#pragma once

#include "game/common/timers/abstract_timer_tracker.h"

namespace Pellory {

struct ScheduledCallback;

/// Tracks a timer that may start in the future. Since the tracker may receive no ticks before the start, a scheduled
/// callback updates its state at the start time.
class AbstractServerTimerTracker : public AbstractTimerTracker {
public:
    /// Returns the finish time minus the duration. A subclass whose `GetDuration` uses the start time must override
    /// this.
    virtual int64_t StartTime() const;
    virtual int GetPrepDuration() const { return 0; }
    virtual int GetTimeToStart() const;

    bool IsStarted() const override;

protected:
    using AbstractTimerTracker::AbstractTimerTracker;

    bool SetState(TimerState newState) override;

private:
    void OnStartDue() { UpdateModel(GetRecord()); }

    Ref<ScheduledCallback> stateTimer;
};

} // namespace Pellory
