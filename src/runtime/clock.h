#pragma once

#include "runtime/date_time.h"

#include <atomic>

namespace Engine {

/// Where all time comes from. The system's unless a `ManualClock` exists. Safe on any thread.
class Clock {
public:
    virtual ~Clock() = default;

    static const Clock& Current();

    virtual DateTime UtcNow() const = 0;
    /// Time since some fixed moment. Never jumps, whatever is done to the calendar.
    virtual TimeSpan Monotonic() const = 0;
    /// Local time minus UTC at a moment.
    virtual TimeSpan UtcOffset(DateTime utc) const = 0;
};

/// The current clock for as long as it lives. It moves only when told to, so no test sleeps.
class ManualClock final : public Clock {
public:
    explicit ManualClock(DateTime utcNow = DateTime(2026, 1, 1), TimeSpan utcOffset = {});
    ~ManualClock() override;

    void Advance(TimeSpan span);
    void AdvanceSeconds(double seconds);
    /// Sets the calendar, as a player might; monotonic time stays.
    void SetUtcNow(DateTime utcNow) { calendarTicks = utcNow.Ticks(); }

    DateTime UtcNow() const override { return DateTime::FromTicks(calendarTicks); }
    TimeSpan Monotonic() const override { return TimeSpan::FromTicks(monotonicTicks); }
    TimeSpan UtcOffset(DateTime) const override { return utcOffset; }

private:
    std::atomic<int64_t> calendarTicks;
    std::atomic<int64_t> monotonicTicks = 0;
    TimeSpan utcOffset;
    const Clock* previous;
};

/// Measures monotonic time.
class Stopwatch {
public:
    static Stopwatch StartNew();

    void Start();
    void Stop();
    /// Stops it at zero.
    void Reset() { *this = Stopwatch(); }
    void Restart() { *this = StartNew(); }

    bool IsRunning() const { return startedAt.has_value(); }
    TimeSpan Elapsed() const;

private:
    TimeSpan banked;
    std::optional<TimeSpan> startedAt;
};

} // namespace Engine
