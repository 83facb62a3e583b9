#pragma once

#include "app/stores/base_store.h"
#include "runtime/date_time.h"

namespace Pellory {

/// The server's clock, as estimated from the last "server_time". Timestamps are Unix seconds.
class TimeSyncStore : public BaseStore<TimeSyncStore> {
public:
    /// An answer names a whole second and takes its way, so its time may be as many seconds old.
    static constexpr double ANSWER_DELAY = 3;

    TimeSyncStore();

    /// The same for every reader in one frame.
    DateTime CurrentServerTime() const;
    double CurrentServerTimestamp() const { return CurrentServerTime().ToUnixSeconds(); }
    /// For any thread, with or without a store.
    static DateTime CurrentServerTimeThreadSafe() { return CurrentClientTime() - ClientServerTimeDifference(); }

    /// Negative once the moment has passed.
    TimeSpan TimeRemained(DateTime serverTime) const { return serverTime - CurrentServerTime(); }
    TimeSpan TimeRemained(double serverTimestamp) const {
        return TimeRemained(DateTime::FromUnixSeconds(serverTimestamp));
    }

    static DateTime CurrentClientTime() { return DateTime::UtcNow(); }
    static double CurrentClientTimestamp() { return CurrentClientTime().ToUnixSeconds(); }

    /// How far the device's clock is ahead of the server's.
    static TimeSpan ClientServerTimeDifference();
    /// The same for the device's wall clock, in its time zone.
    TimeSpan ClientServerLocalTimeDifference() const { return clientServerLocalTimeDifference; }

    double ServerToClientTimestamp(double serverTimestamp) const;
    DateTime ServerToClientDateTime(DateTime serverDateTime) const;
    DateTime ServerToLocalClientDateTime(DateTime serverDateTime) const;

private:
    /// What both clocks showed at one moment.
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
