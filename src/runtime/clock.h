#pragma once

#include "runtime/date_time.h"

#include <atomic>

namespace Engine {

/// The clock of the game and the local server. This is the system's clock unless a `ManualClock` exists. Safe to use on
/// any thread.
class Clock {
public:
    virtual ~Clock() = default;

    static const Clock& Current();

    virtual DateTime UtcNow() const = 0;
    /// The time since a fixed moment in the past. It never jumps, even if somebody changes the system's date or time.
    virtual TimeSpan Monotonic() const = 0;
    /// Returns the difference between local time and UTC (local time minus UTC) at the given moment.
    virtual TimeSpan UtcOffset(DateTime utc) const = 0;
};

/// A clock for tests, which replaces the system's clock for as long as it exists. Its time stands still until the test
/// changes it, so tests need not wait.
class ManualClock final : public Clock {
public:
    explicit ManualClock(DateTime utcNow = DateTime(2026, 1, 1), TimeSpan utcOffset = {});
    ~ManualClock() override;

    void Advance(TimeSpan span);
    void AdvanceSeconds(double seconds);
    /// Changes the date and time, as a player can do in the device's settings. The monotonic time stays the same.
    void SetUtcNow(DateTime utcNow) { calendarTicks = utcNow.Ticks(); }

    DateTime UtcNow() const override { return DateTime::FromTicks(calendarTicks); }
    TimeSpan Monotonic() const override { return TimeSpan::FromTicks(monotonicTicks); }
    TimeSpan UtcOffset(DateTime) const override { return utcOffset; }

private:
    std::atomic<int64_t> calendarTicks;
    std::atomic<int64_t> monotonicTicks = 0;
    TimeSpan utcOffset;
    const Clock* previousClock;
};

/// Measures how much time passes. Changes to the system's date or time have no effect on it.
class Stopwatch {
public:
    static Stopwatch StartNew();

    void Start();
    void Stop();
    /// Stops the stopwatch and sets it to 0.
    void Reset() { *this = Stopwatch(); }
    void Restart() { *this = StartNew(); }

    bool IsRunning() const { return startedAt.has_value(); }
    TimeSpan Elapsed() const;

private:
    TimeSpan elapsedBeforeStart;
    std::optional<TimeSpan> startedAt;
};

} // namespace Engine
