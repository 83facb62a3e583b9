#pragma once

#include "engine/frame/scheduler.h"
#include "runtime/date_time.h"

namespace Pellory {

/// Runs a refresh once more when something is due to change. Only the last moment that was set counts.
class TimedRefresh {
public:
    ~TimedRefresh() { Cancel(); }

    /// By the server's clock. Nothing is left pending without a moment.
    void Schedule(std::optional<DateTime> moment, Callback<> refresh);
    void Cancel();

private:
    Handle<ScheduledCall> pending;
};

} // namespace Pellory
