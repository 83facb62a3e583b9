#include "runtime/date_time.h"

#include "runtime/clock.h"
#include "runtime/culture.h"
#include "runtime/regex.h"
#include "runtime/text.h"

#include <algorithm>
#include <chrono>
#include <cmath>

namespace Engine {
namespace {

namespace chrono = std::chrono;

[[noreturn]] void ThrowOutOfRange() {
    throw ArgumentOutOfRangeError("The date is outside the years 1 to 9999, or does not exist");
}

chrono::year_month_day CalendarDay(const DateTime& date) {
    return chrono::sys_days(chrono::days((date.Date() - DateTime::UnixEpoch()).Days()));
}

bool IsWithin(int value, int least, int greatest) {
    return value >= least && value <= greatest;
}

} // namespace

DateTime::DateTime(int year, int month, int day, int hour, int minute, int second, DateTimeKind kind) : kind(kind) {
    // `date.ok()` isn't enough: `chrono` only stores the lowest byte of the month and day, so 257 would become 1.
    const auto date = chrono::year(year) / month / day;
    if (!IsWithin(year, 1, 9999) || !IsWithin(month, 1, 12) || !IsWithin(day, 1, 31) || !date.ok() ||
        !IsWithin(hour, 0, 23) || !IsWithin(minute, 0, 59) || !IsWithin(second, 0, 59))
        ThrowOutOfRange();
    ticks = epochTicks + chrono::sys_days(date).time_since_epoch().count() * TimeSpan::ticksPerDay +
            ((hour * 60 + minute) * 60 + second) * TimeSpan::ticksPerSecond;
}

DateTime DateTime::UtcNow() {
    return Clock::Current().UtcNow();
}

DateTime DateTime::FromTicks(int64_t ticks, DateTimeKind kind) {
    if (ticks < 0 || ticks > maxTicks)
        ThrowOutOfRange();
    return DateTime(ticks, kind);
}

std::optional<DateTime> DateTime::TryParse(std::string_view text) {
    // Groups 1 to 7 are the date and the time, and groups 8 to 10 are the offset from UTC.
    static const Regex form(R"(^(\d{4})-(\d\d)-(\d\d)(?:[T ](\d\d):(\d\d)(?::(\d\d)(\.\d+)?)?)?)"
                            R"((?:Z|([+-])(\d\d):?(\d\d))?$)");
    const std::optional<RegexMatch> match = form.Match(text);
    if (!match)
        return std::nullopt;
    const auto number = [&](int group) { return Engine::TryParse<int>(match->Group(group)).value_or(0); };
    const double fraction = Engine::TryParse<double>(match->Group(7)).value_or(0);
    const int offsetMinutes = (match->Group(8) == "-" ? -1 : 1) * (number(9) * 60 + number(10));
    try {
        const DateTime date(number(1), number(2), number(3), number(4), number(5), number(6));
        return (date + TimeSpan::FromTicks(std::llround(fraction * TimeSpan::ticksPerSecond)))
            .AddMinutes(-offsetMinutes);
    } catch (const ArgumentOutOfRangeError&) {
        return std::nullopt;
    }
}

int DateTime::Year() const {
    return static_cast<int>(CalendarDay(*this).year());
}

int DateTime::Month() const {
    return static_cast<int>(static_cast<unsigned>(CalendarDay(*this).month()));
}

int DateTime::Day() const {
    return static_cast<int>(static_cast<unsigned>(CalendarDay(*this).day()));
}

DateTime DateTime::AddMilliseconds(double milliseconds) const {
    // False for not-a-number, too.
    const bool isInRange = std::abs(milliseconds) <= (MaxValue() - MinValue()).TotalMilliseconds();
    if (!isInRange)
        ThrowOutOfRange();
    return *this + TimeSpan::FromMilliseconds(milliseconds);
}

DateTime DateTime::ToLocalTime() const {
    return kind == DateTimeKind::Local ? *this : Shifted(Clock::Current().UtcOffset(*this), DateTimeKind::Local);
}

DateTime DateTime::ToUniversalTime() const {
    if (kind == DateTimeKind::Utc)
        return *this;
    // The offset depends on the time in UTC, which isn't known yet. So this computes it with the offset of a time that
    // is only some hours away, and then once more with the offset of the result.
    const Clock& clock = Clock::Current();
    const DateTime asIfUtc(ticks, DateTimeKind::Utc);
    const DateTime firstEstimate = Shifted(-clock.UtcOffset(asIfUtc), DateTimeKind::Utc);
    const DateTime secondEstimate = Shifted(-clock.UtcOffset(firstEstimate), DateTimeKind::Utc);
    const bool existsOnClocks = secondEstimate.ToLocalTime() == *this;
    // If the clocks are put forward from 2:00 to 3:00, they never show 2:30. The estimates are then the moments at
    // which they show 1:30 and 3:30, and this returns the later one.
    return existsOnClocks ? secondEstimate : std::max(firstEstimate, secondEstimate);
}

DateTime DateTime::Shifted(TimeSpan offset, DateTimeKind newKind) const {
    return DateTime(std::clamp<int64_t>(ticks + offset.Ticks(), 0, maxTicks), newKind);
}

DateTime DateTime::operator+(TimeSpan span) const {
    if (span.Ticks() > maxTicks)
        ThrowOutOfRange();
    return FromTicks(ticks + span.Ticks(), kind);
}

DateTime DateTime::operator-(TimeSpan span) const {
    if (span.Ticks() < -maxTicks)
        ThrowOutOfRange();
    return *this + -span;
}

std::string DateTime::ToString(std::string_view format) const {
    return Culture::Invariant().FormatDate(*this, format);
}

} // namespace Engine
