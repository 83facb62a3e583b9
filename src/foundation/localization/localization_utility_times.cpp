/*
 * Turns time spans and timestamps into texts for the player. The functions first choose a pattern
 * by the largest units that the time has, and then fill in the numbers. The patterns are English
 * source texts in a `LocalizedString`, so they are translated on the way into `Format`. The
 * abbreviated forms all end in `FormatAbbreviatedTimeSpanHelper`, whether they start from a
 * `TimeSpan` or from a number of seconds. Since the placeholders have the same meaning in each
 * pattern, a translation can reorder them or leave some out.
 */
#include "foundation/localization/localization_service.h"
#include "foundation/localization/localization_utility.h"
#include "foundation/localization/localized_string.h"
#include "foundation/utility/base_utility.h"
#include "foundation/utility/date_time_extension.h"
#include "runtime/numeric.h"

// In all patterns of this file, {0} to {3} are the days, hours, minutes and seconds. {4} and {5} are the tags before
// and after the letters of a unit, which set their font size.

namespace Nuvo {
namespace {

constexpr int HOURS_IN_DAY = 24;
// From this number of days on, a shortened time shows only the days: 9 days and 5 hours are "9d
// 5h", but 12 days and 5 hours are "12 Days".
constexpr int TIME_SPAN_DAYS_THRESHOLD = 10;

// Passes all four numbers, even if the pattern uses only one of them, so that each keeps its
// position. A `LocalizedString` given as `pattern` is translated when it is converted into the
// parameter.
std::string FillInDaysHoursMinutesSeconds(const std::string& pattern, TimeSpan span) {
    return Format(pattern, span.Days(), span.Hours(), span.Minutes(), span.Seconds());
}

// Each form is a translation key of its own, so a changed literal no longer finds its translation.
// Only a count of 1 selects the singular.
LocalizedString SingularOrPlural(int count, const char* singular, const char* plural) {
    return count == 1 ? singular : plural;
}

LocalizedString DaysPattern(int64_t days, bool shorten, bool showsMinutes) {
    if (!shorten)
        return "{0}{4}d{5} {1}{4}h{5} {2}{4}m{5} {3}{4}s{5}";
    if (days >= TIME_SPAN_DAYS_THRESHOLD)
        return "{0} {4}Days{5}";
    return showsMinutes ? "{0}{4}d{5} {1}{4}h{5} {2}{4}m{5}" : "{0}{4}d{5} {1}{4}h{5}";
}

/// `{4}` and `{5}` are the tags around a unit, which set its font size. With `shorten`, the text has at most two units,
/// and the second is left out if it is 0. But "1h 0m" remains if there are seconds, too.
LocalizedString WithinDayPattern(int64_t hours, int64_t minutes, int64_t seconds, bool shorten) {
    if (hours >= 1 && !shorten)
        return "{1}{4}h{5} {2}{4}m{5} {3}{4}s{5}";
    // The seconds count here although the shortened text doesn't show them: 3600 seconds give
    // "1h", but 3630 give "1h 0m".
    const bool isFullHour = minutes + seconds < 1;
    if (hours >= 1)
        return isFullHour ? "{1}{4}h{5}" : "{1}{4}h{5} {2}{4}m{5}";
    if (minutes >= 1)
        return shorten && seconds < 1 ? "{2}{4}m{5}" : "{2}{4}m{5} {3}{4}s{5}";
    return "{3}{4}s{5}";
}

} // namespace

std::string LocalizationUtility::FormatTimeSpan(TimeSpan timeSpan, bool alwaysShowsHours, bool shorten, bool roundUp) {
    const auto write = [&](const LocalizedString& pattern) { return FillInDaysHoursMinutesSeconds(pattern, timeSpan); };
    // Below one day, `shorten` and `roundUp` have no effect.
    if (timeSpan.Days() < 1)
        return write(timeSpan.Hours() > 0 || alwaysShowsHours ? "{1:D2}:{2:D2}:{3:D2}" : "{2:D2}:{3:D2}");
    if (!shorten)
        return write("{0}D {1:D2}:{2:D2}:{3:D2}");
    // For 36 hours, `TotalDays` is 1.5, so the text is "2 Days" with `roundUp` and "1 Day"
    // without. The rounded number also decides between singular and plural.
    const int days = roundUp ? CeilToInt(static_cast<float>(timeSpan.TotalDays())) : timeSpan.Days();
    return Format(SingularOrPlural(days, "{0} Day", "{0} Days"), days);
}

std::string LocalizationUtility::FormatFullTimeSpan(TimeSpan timeSpan) {
    std::vector<std::string> pieces;
    // Each piece is translated here but keeps its placeholder, and the numbers are filled in once,
    // after joining. For 90005 seconds, the joined pattern is "{0} day {1} hour {3} seconds",
    // because the minutes are 0. The result is "1 day 1 hour 5 seconds".
    const auto addUnlessZero = [&](int count, const char* singular, const char* plural) {
        if (count > 0)
            pieces.push_back(SingularOrPlural(count, singular, plural));
    };
    addUnlessZero(timeSpan.Days(), "{0} day", "{0} days");
    addUnlessZero(timeSpan.Hours(), "{1} hour", "{1} hours");
    addUnlessZero(timeSpan.Minutes(), "{2} minute", "{2} minutes");
    addUnlessZero(timeSpan.Seconds(), "{3} second", "{3} seconds");
    return FillInDaysHoursMinutesSeconds(Join(pieces, LocalizationService::WordSeparator()), timeSpan);
}

std::string LocalizationUtility::FormatFullTimeSpan(uint64_t seconds) {
    return FormatFullTimeSpan(TimeSpan::FromSeconds(static_cast<double>(seconds)));
}

std::string LocalizationUtility::FormatAbbreviatedTimeSpan(TimeSpan timeSpan, bool shorten, int unitSize,
                                                           bool shortenToMinutes) {
    return FormatAbbreviatedTimeSpanHelper(timeSpan.Days(), timeSpan.Hours(), timeSpan.Minutes(), timeSpan.Seconds(),
                                           shorten, unitSize, shortenToMinutes);
}

std::string LocalizationUtility::FormatAbbreviatedTimeSpan(double totalSeconds, bool shorten, int unitSize) {
    // Rounding must come before the split into units. This way 59.7 becomes 60 and is written as
    // "1m 0s", not as "60s".
    const auto wholeSeconds = SaturatingCast<int64_t>(RoundHalfToEven(totalSeconds));
    return FormatAbbreviatedTimeSpanFromSeconds(wholeSeconds, shorten, unitSize);
}

std::string LocalizationUtility::FormatAbbreviatedTimeSpanFromSeconds(int64_t totalSeconds, bool shorten,
                                                                      int unitSize) {
    // For 93784 seconds, there are 1563 minutes and 26 hours in total. The remainders then give 1
    // day, 2 hours, 3 minutes and 4 seconds.
    const int64_t minutes = totalSeconds / 60;
    const int64_t hours = minutes / 60;
    return FormatAbbreviatedTimeSpanHelper(hours / HOURS_IN_DAY, hours % HOURS_IN_DAY, minutes % 60, totalSeconds % 60,
                                           shorten, unitSize);
}

// Expects units that are already split, and carries nothing over: 0 days and 26 hours would be
// written as "26h", not as "1d 2h".
std::string LocalizationUtility::FormatAbbreviatedTimeSpanHelper(int64_t days, int64_t hours, int64_t minutes,
                                                                 int64_t seconds, bool shorten, int unitSize,
                                                                 bool showsMinutesAfterDays) {
    const LocalizedString pattern = days >= 1 ? DaysPattern(days, shorten, showsMinutesAfterDays)
                                              : WithinDayPattern(hours, minutes, seconds, shorten);
    // With a `unitSize` of 20, 2 hours and 3 minutes become "2<size=20>h</size>
    // 3<size=20>m</size>". With 0, both tags are empty and leave no trace in the text.
    const std::string unitStart = unitSize != 0 ? Format("<size={0}>", unitSize) : "";
    const std::string unitEnd = unitSize != 0 ? "</size>" : "";
    return Format(pattern, days, hours, minutes, seconds, unitStart, unitEnd);
}

std::string LocalizationUtility::TimestampToTimeSince(double unixTimestamp, bool shorten) {
    const DateTime now = DateTimeExtension::TrimMilliseconds(DateTime::UtcNow());
    const TimeSpan span = now - BaseUtility::TimestampToDateTime(unixTimestamp);
    // The units are tested from the largest down, and the first that isn't 0 is the only one
    // shown. Smaller units are dropped without rounding, so 3 hours and 59 minutes are "3 hours
    // ago".
    if (span.Days() >= 1)
        return FillInDaysHoursMinutesSeconds(
            shorten ? "{0}d" : SingularOrPlural(span.Days(), "{0} day ago", "{0} days ago"), span);
    if (span.Hours() >= 1)
        return FillInDaysHoursMinutesSeconds(
            shorten ? "{1}h" : SingularOrPlural(span.Hours(), "{1} hour ago", "{1} hours ago"), span);
    if (span.Minutes() >= 1)
        return FillInDaysHoursMinutesSeconds(
            shorten ? "{2}m" : SingularOrPlural(span.Minutes(), "{2} minute ago", "{2} minutes ago"), span);
    return LocalizedString(shorten ? "now" : "Moments ago");
}

std::string LocalizationUtility::TimestampToLocalTime(double unixTimestamp) {
    // `ToLocalTime` uses the offset from UTC on the date of the timestamp. Because of daylight saving time, today's
    // offset may be another one.
    const DateTime local = BaseUtility::TimestampToDateTime(unixTimestamp).ToLocalTime();
    // The format follows the language chosen in the app, while the time zone is that of the
    // device.
    return LocalizationService::CurrentCultureInfo().FormatDate(local, "G");
}

} // namespace Nuvo
