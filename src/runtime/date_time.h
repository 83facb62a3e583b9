#pragma once

#include "runtime/time_span.h"

#include <optional>
#include <string_view>

namespace Engine {

enum class DateTimeKind : uint8_t { Utc, Local };

/// A date and time in the years 1 to 9999, stored in ticks of 100 ns. A calculation with a result outside these years
/// throws `ArgumentOutOfRangeError`. Only conversions between UTC and local time return the first or last valid date
/// instead. The default value is the earliest date. Comparing and subtracting ignore whether a date is in UTC or in
/// local time.
class DateTime {
public:
    constexpr DateTime() = default;
    DateTime(int year, int month, int day, int hour = 0, int minute = 0, int second = 0,
             DateTimeKind kind = DateTimeKind::Utc);

    static constexpr DateTime MinValue() { return {}; }
    static constexpr DateTime MaxValue() { return DateTime(maxTicks, DateTimeKind::Utc); }
    static constexpr DateTime UnixEpoch() { return DateTime(epochTicks, DateTimeKind::Utc); }

    /// Returns the current time of the device's clock, which a test can replace; see `Clock`.
    static DateTime UtcNow();
    static DateTime Now() { return UtcNow().ToLocalTime(); }

    static DateTime FromTicks(int64_t ticks, DateTimeKind kind = DateTimeKind::Utc);
    /// Converts a number of seconds since 1970 to a date. Rounds to the millisecond.
    static DateTime FromUnixSeconds(double seconds) { return UnixEpoch().AddSeconds(seconds); }
    /// Parses an ISO 8601 date, such as "2026-03-01" or "2026-03-01T12:30:00.5+01:00". A text without an offset is in
    /// UTC. Returns null for an invalid text.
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

    /// Returns the start of the same day, at 00:00.
    DateTime Date() const { return *this - TimeOfDay(); }
    TimeSpan TimeOfDay() const { return TimeSpan::FromTicks(ticks % TimeSpan::ticksPerDay); }

    /// This and the next three functions round the added time to the millisecond.
    DateTime AddMilliseconds(double milliseconds) const;
    DateTime AddSeconds(double seconds) const { return AddMilliseconds(seconds * 1000); }
    DateTime AddMinutes(double minutes) const { return AddMilliseconds(minutes * 60'000); }
    DateTime AddHours(double hours) const { return AddMilliseconds(hours * 3'600'000); }

    /// This function and `ToUniversalTime` never throw. A result outside the valid years is replaced by the first or
    /// last valid date.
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

    /// Returns the date as text in the invariant culture. `Culture::FormatDate` explains the formats.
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
