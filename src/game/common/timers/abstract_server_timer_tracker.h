#pragma once

#include "game/common/timers/abstract_timer_tracker.h"

namespace Pellory {

struct ScheduledCallback;

/// A timer that may begin in the future. Until then it is not ticked; it looks again at its start.
class AbstractServerTimerTracker : public AbstractTimerTracker {
public:
    /// A subclass that works out its duration from its start must override this.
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
