#pragma once

#include "engine/frame/scheduler.h"
#include "runtime/date_time.h"

namespace Pellory {

/// Runs a callback once at a certain time, for example when a shield ends. Each call of `Schedule` replaces the
/// previous one.
class TimedRefresh {
public:
    ~TimedRefresh() { Cancel(); }

    /// Runs `refresh` at `moment`, by the server's clock. If `moment` is null, this only cancels the previous schedule.
    void Schedule(std::optional<DateTime> moment, Callback<> refresh);
    void Cancel();

private:
    Handle<ScheduledCall> pending;
};

} // namespace Pellory
