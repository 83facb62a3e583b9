/*
 * Converts milliseconds to ticks, adds and subtracts durations with a check for overflow, and
 * writes them as text.
 */
#include "runtime/time_span.h"

#include "runtime/format.h"

#include <cmath>

namespace Engine {
namespace {

[[noreturn]] void ThrowTooLong() {
    throw OverflowError("The time span is too long");
}

} // namespace

TimeSpan TimeSpan::FromMilliseconds(double milliseconds) {
    // About 9.2e14, which a `double` holds exactly. A number within this limit can be multiplied
    // below without overflow.
    constexpr int64_t limit = INT64_MAX / ticksPerMillisecond;
    const double whole = std::round(milliseconds);
    // False for not-a-number, too.
    const bool isInRange = std::abs(whole) <= static_cast<double>(limit);
    // This must come before the cast, which is undefined for a number that doesn't fit.
    if (!isInRange)
        ThrowTooLong();
    return FromTicks(static_cast<int64_t>(whole) * ticksPerMillisecond);
}

TimeSpan TimeSpan::operator+(TimeSpan other) const {
    if (__builtin_add_overflow(ticks, other.ticks, &other.ticks))
        ThrowTooLong();
    return other;
}

TimeSpan TimeSpan::operator-(TimeSpan other) const {
    if (__builtin_sub_overflow(ticks, other.ticks, &other.ticks))
        ThrowTooLong();
    return other;
}

std::string TimeSpan::ToString() const {
    // The remainder is taken first, because `std::abs` would overflow for the lowest number of
    // ticks.
    const int64_t fraction = std::abs(ticks % ticksPerSecond);
    // The sign is written separately, because all parts can be 0 in a negative duration.
    return (ticks < 0 ? "-" : "") + (Days() != 0 ? Format("{0}.", std::abs(Days())) : "") +
           Format("{0:D2}:{1:D2}:{2:D2}", std::abs(Hours()), std::abs(Minutes()), std::abs(Seconds())) +
           (fraction != 0 ? Format(".{0:D7}", fraction) : "");
}

} // namespace Engine
