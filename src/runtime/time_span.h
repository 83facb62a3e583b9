#pragma once

#include "runtime/namespaces.h"

#include <compare>
#include <cstdint>
#include <string>

namespace Engine {

/// A duration, stored in ticks of 100 ns. A result that is too long throws `OverflowError`.
class TimeSpan {
public:
    static constexpr int64_t ticksPerMillisecond = 10'000;
    static constexpr int64_t ticksPerSecond = 1000 * ticksPerMillisecond;
    static constexpr int64_t ticksPerMinute = 60 * ticksPerSecond;
    static constexpr int64_t ticksPerHour = 60 * ticksPerMinute;
    static constexpr int64_t ticksPerDay = 24 * ticksPerHour;

    constexpr TimeSpan() = default;

    static constexpr TimeSpan Zero() { return {}; }
    static constexpr TimeSpan MinValue() { return FromTicks(INT64_MIN); }
    static constexpr TimeSpan MaxValue() { return FromTicks(INT64_MAX); }

    static constexpr TimeSpan FromTicks(int64_t ticks) {
        TimeSpan span;
        span.ticks = ticks;
        return span;
    }

    /// This and the next four functions round to the nearest millisecond. If two are equally near, they choose the one
    /// further from zero.
    static TimeSpan FromMilliseconds(double milliseconds);
    static TimeSpan FromSeconds(double seconds) { return FromMilliseconds(seconds * 1000); }
    static TimeSpan FromMinutes(double minutes) { return FromMilliseconds(minutes * 60'000); }
    static TimeSpan FromHours(double hours) { return FromMilliseconds(hours * 3'600'000); }
    static TimeSpan FromDays(double days) { return FromMilliseconds(days * 86'400'000); }

    constexpr int64_t Ticks() const { return ticks; }

    /// This and the next four functions each return one part of the duration. For example, a duration of 90 seconds has
    /// 1 minute and 30 seconds. In a negative duration, no part is positive.
    constexpr int Days() const { return static_cast<int>(ticks / ticksPerDay); }
    constexpr int Hours() const { return static_cast<int>(ticks / ticksPerHour % 24); }
    constexpr int Minutes() const { return static_cast<int>(ticks / ticksPerMinute % 60); }
    constexpr int Seconds() const { return static_cast<int>(ticks / ticksPerSecond % 60); }
    constexpr int Milliseconds() const { return static_cast<int>(ticks / ticksPerMillisecond % 1000); }

    constexpr double TotalDays() const { return In(ticksPerDay); }
    constexpr double TotalSeconds() const { return In(ticksPerSecond); }
    constexpr double TotalMilliseconds() const { return In(ticksPerMillisecond); }

    TimeSpan Abs() const { return ticks < 0 ? -*this : *this; }

    TimeSpan operator+(TimeSpan other) const;
    TimeSpan operator-(TimeSpan other) const;
    TimeSpan operator-() const { return Zero() - *this; }
    TimeSpan& operator+=(TimeSpan other) { return *this = *this + other; }
    TimeSpan& operator-=(TimeSpan other) { return *this = *this - other; }

    constexpr auto operator<=>(const TimeSpan&) const = default;
    int32_t GetHashCode() const { return static_cast<int32_t>(ticks ^ (ticks >> 32)); }

    /// Returns the duration as text. "1.02:03:04" means 1 day, 2 hours, 3 minutes and 4 seconds. Minus half a second is
    /// "-00:00:00.5000000".
    std::string ToString() const;

private:
    constexpr double In(int64_t unit) const { return static_cast<double>(ticks) / static_cast<double>(unit); }

    int64_t ticks = 0;
};

} // namespace Engine
