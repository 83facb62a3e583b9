#pragma once

#include "runtime/time_span.h"

#include <optional>
#include <string_view>

namespace Engine {

enum class DateTimeKind : uint8_t { Utc, Local };

/// A moment in the years 1 to 9999, in ticks of 100 ns; outside them, `ArgumentOutOfRangeError`.
/// The default is the least date. Comparing and subtracting ignore the kind.
class DateTime {
public:
    constexpr DateTime() = default;
    DateTime(int year, int month, int day, int hour = 0, int minute = 0, int second = 0,
             DateTimeKind kind = DateTimeKind::Utc);

    static constexpr DateTime MinValue() { return {}; }
    static constexpr DateTime MaxValue() { return DateTime(maxTicks, DateTimeKind::Utc); }
    static constexpr DateTime UnixEpoch() { return DateTime(epochTicks, DateTimeKind::Utc); }

    /// By the device's clock, which a test can replace; see `Clock`.
    static DateTime UtcNow();
    static DateTime Now() { return UtcNow().ToLocalTime(); }

    static DateTime FromTicks(int64_t ticks, DateTimeKind kind = DateTimeKind::Utc);
    /// Rounds to the millisecond.
    static DateTime FromUnixSeconds(double seconds) { return UnixEpoch().AddSeconds(seconds); }
    /// ISO 8601, such as "2026-03-01" or "2026-03-01T12:30:00.5+01:00". UTC unless it says otherwise.
    static std::optional<DateTime> TryParse(std::string_view text);

    constexpr int64_t Ticks() const { return ticks; }
    constexpr DateTimeKind Kind() const { return kind; }
    double ToUnixSeconds() const { return (ToUniversalTime() - UnixEpoch()).TotalSeconds(); }

    int Year() const;
    int Month() const;
    int Day() const;
    int Hour() const { return TimeOfDay().Hours(); }
    int Minute() const { return TimeOfDay().Minutes(); }
    int Second() const { return TimeOfDay().Seconds(); }
    int Millisecond() const { return TimeOfDay().Milliseconds(); }

    /// Midnight of the same day.
    DateTime Date() const { return *this - TimeOfDay(); }
    TimeSpan TimeOfDay() const { return TimeSpan::FromTicks(ticks % TimeSpan::ticksPerDay); }

    /// These round to the millisecond.
    DateTime AddMilliseconds(double milliseconds) const;
    DateTime AddSeconds(double seconds) const { return AddMilliseconds(seconds * 1000); }
    DateTime AddMinutes(double minutes) const { return AddMilliseconds(minutes * 60'000); }
    DateTime AddHours(double hours) const { return AddMilliseconds(hours * 3'600'000); }

    /// These stop at the ends of the range instead of throwing.
    DateTime ToLocalTime() const;
    DateTime ToUniversalTime() const;

    DateTime operator+(TimeSpan span) const;
    DateTime operator-(TimeSpan span) const;
    DateTime& operator+=(TimeSpan span) { return *this = *this + span; }
    DateTime& operator-=(TimeSpan span) { return *this = *this - span; }
    constexpr TimeSpan operator-(DateTime other) const { return TimeSpan::FromTicks(ticks - other.ticks); }

    constexpr bool operator==(const DateTime& other) const { return ticks == other.ticks; }
    constexpr auto operator<=>(const DateTime& other) const { return ticks <=> other.ticks; }
    int32_t GetHashCode() const { return static_cast<int32_t>(ticks ^ (ticks >> 32)); }

    /// In the invariant culture; see `Culture::FormatDate`.
    std::string ToString(std::string_view format = {}) const;

private:
    static constexpr int64_t epochTicks = 719'162 * TimeSpan::ticksPerDay;
    static constexpr int64_t maxTicks = 3'652'059 * TimeSpan::ticksPerDay - 1;

    constexpr DateTime(int64_t ticks, DateTimeKind kind) : ticks(ticks), kind(kind) {}

    DateTime Shifted(TimeSpan offset, DateTimeKind newKind) const;

    int64_t ticks = 0;
    DateTimeKind kind = DateTimeKind::Utc;
};

} // namespace Engine
