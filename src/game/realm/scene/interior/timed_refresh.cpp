/*
 * Converts a server time into a delay, so a moment 90 seconds ahead runs after 90 seconds, and
 * keeps one cancellable call.
 */
#include "game/realm/scene/interior/timed_refresh.h"

#include "game/core/stores/time_sync_store.h"

namespace Pellory {

void TimedRefresh::Schedule(std::optional<DateTime> moment, Callback<> refresh) {
    Cancel();
    if (moment)
        pending = Scheduler::After(TimeSyncStore::Instance().TimeRemained(*moment).TotalSeconds(), std::move(refresh));
}

void TimedRefresh::Cancel() {
    if (pending)
        pending->Cancel();
    pending = nullptr;
}

} // namespace Pellory
