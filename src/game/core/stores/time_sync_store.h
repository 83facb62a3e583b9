#pragma once

#include "app/stores/base_store.h"
#include "runtime/date_time.h"

namespace Pellory {

/// The server's clock, estimated from the times that the server sends. Timestamps are in Unix seconds.
class TimeSyncStore : public BaseStore<TimeSyncStore> {
public:
    /// By how many seconds the server's time in an answer can be too early. The server sends whole seconds, and the
    /// answer takes some time to arrive.
    static constexpr double MAX_ANSWER_DELAY = 3;

    TimeSyncStore();

    /// Returns the same time during a whole frame.
    DateTime CurrentServerTime() const;
    double CurrentServerTimestamp() const { return CurrentServerTime().ToUnixSeconds(); }
    /// May be called on any thread, and also if there is no store.
    static DateTime CurrentServerTimeThreadSafe() { return CurrentClientTime() - ClientServerTimeDifference(); }

    /// Returns a negative time if `serverTime` has passed.
    TimeSpan TimeRemained(DateTime serverTime) const { return serverTime - CurrentServerTime(); }
    TimeSpan TimeRemained(double serverTimestamp) const {
        return TimeRemained(DateTime::FromUnixSeconds(serverTimestamp));
    }

    static DateTime CurrentClientTime() { return DateTime::UtcNow(); }
    static double CurrentClientTimestamp() { return CurrentClientTime().ToUnixSeconds(); }

    /// How far the device's clock is ahead of the server's.
    static TimeSpan ClientServerTimeDifference();
    /// How far the device's local time, which depends on its time zone, is ahead of the server's clock.
    TimeSpan ClientServerLocalTimeDifference() const { return clientServerLocalTimeDifference; }

    double ServerToClientTimestamp(double serverTimestamp) const;
    DateTime ServerToClientDateTime(DateTime serverDateTime) const;
    DateTime ServerToLocalClientDateTime(DateTime serverDateTime) const;

private:
    /// The times that the server's clock and the device's clock showed at the same moment.
    struct Sync {
        DateTime serverTime;
        DateTime clientTime;
    };

    void OnTimeUpdate(const Sync& sync);

    bool isSynced = false;
    TimeSpan clientServerLocalTimeDifference;
    mutable std::optional<int64_t> currentFrameCount;
    mutable DateTime cachedCurrentServerTime;
};

} // namespace Pellory
