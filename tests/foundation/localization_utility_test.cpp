#include "foundation/localization/localization_utility.h"
#include "foundation/localization/timespan_localization_settings.h"
#include "runtime/clock.h"
#include "runtime/fields.h"
#include "tests/foundation/scoped_language.h"

#include <gmock/gmock.h>

namespace Nuvo {
namespace {

using Utility = LocalizationUtility;

TimeSpan Span(int days, int hours, int minutes, int seconds) {
    return TimeSpan::FromSeconds(((days * 24 + hours) * 60 + minutes) * 60 + seconds);
}

TEST(LocalizationUtility, WritesASpanInEachStyle) {
    struct Case {
        TimeSpan span;
        const char* numeric;
        const char* shortened;
        const char* abbreviated;
        const char* full;
    };
    const Case cases[] = {
        {Span(0, 0, 0, 0), "00:00", "0s", "0s", ""},
        {Span(0, 0, 3, 0), "03:00", "3m", "3m 0s", "3 minutes"},
        {Span(0, 0, 1, 1), "01:01", "1m 1s", "1m 1s", "1 minute 1 second"},
        {Span(0, 2, 0, 0), "02:00:00", "2h", "2h 0m 0s", "2 hours"},
        {Span(0, 2, 0, 5), "02:00:05", "2h 0m", "2h 0m 5s", "2 hours 5 seconds"},
        {Span(1, 1, 3, 0), "1 Day", "1d 1h", "1d 1h 3m 0s", "1 day 1 hour 3 minutes"},
        {Span(10, 5, 0, 0), "10 Days", "10 Days", "10d 5h 0m 0s", "10 days 5 hours"},
    };
    for (const Case& c : cases) {
        EXPECT_EQ(Utility::FormatTimeSpan(c.span), c.numeric);
        EXPECT_EQ(Utility::FormatAbbreviatedTimeSpan(c.span), c.shortened);
        EXPECT_EQ(Utility::FormatAbbreviatedTimeSpan(c.span.TotalSeconds() + 0.4), c.abbreviated);
        EXPECT_EQ(Utility::FormatFullTimeSpan(c.span), c.full);
    }
    EXPECT_EQ(Utility::FormatTimeSpan(Span(1, 0, 5, 0), /*alwaysShowsHours=*/false, /*shorten=*/true, /*roundUp=*/true),
              "2 Days");
    EXPECT_EQ(Utility::FormatAbbreviatedTimeSpanFromSeconds(45, true, 20), "45<size=20>s</size>");
}

TEST(TimespanLocalizationSettings, ChoosesTheStyleFromData) {
    const auto format = [](const char* json, TimeSpan span) {
        return FromJson<TimespanLocalizationSettings>(json).Format(span);
    };
    EXPECT_EQ(format(R"({"numeric_settings": "ZeroPadding"})", Span(0, 0, 2, 3)), "00:02:03");
    EXPECT_EQ(format(R"({"numeric_settings": 4})", Span(2, 12, 0, 0)), "2D 12:00:00");
    EXPECT_EQ(format(R"({"style": "Full"})", Span(1, 0, 0, 0)), "1 day");
    EXPECT_EQ(format(R"({"style": 2, "abbreviated_settings": 6})", Span(1, 2, 3, 4)), "1d 2h 3m");
    EXPECT_THROW(format(R"({"style": 3})", {}), ArgumentOutOfRangeError);
}

TEST(LocalizationUtility, WritesTimestampsByTheDeviceClock) {
    const DateTime now(2026, 3, 1, 23, 30);
    const ManualClock clock(now.AddMilliseconds(900), TimeSpan::FromHours(2));
    const std::tuple<double, const char*, const char*> cases[] = {
        {-500, "Moments ago", "now"},    {59.5, "Moments ago", "now"}, {60, "1 minute ago", "1m"},
        {3599, "59 minutes ago", "59m"}, {3600, "1 hour ago", "1h"},   {4 * 86400, "4 days ago", "4d"},
    };
    for (const auto& [age, full, shortened] : cases) {
        EXPECT_EQ(Utility::TimestampToTimeSince(now.ToUnixSeconds() - age), full);
        EXPECT_EQ(Utility::TimestampToTimeSince(now.ToUnixSeconds() - age, true), shortened);
    }
    EXPECT_THAT(Utility::TimestampToLocalTime(now.ToUnixSeconds()), testing::StartsWith("3/2/2026 1:30:00"));
}

TEST(LocalizationUtility, WritesEachDateByTheOffsetOfItsSeason) {
    setenv("TZ", "CET-1CEST,M3.5.0,M10.5.0/3", 1);
    tzset();
    const auto local = [](DateTime utc) { return Utility::TimestampToLocalTime(utc.ToUnixSeconds()); };
    EXPECT_THAT(local(DateTime(2026, 1, 15, 12)), testing::StartsWith("1/15/2026 1:00:00"));
    EXPECT_THAT(local(DateTime(2026, 7, 15, 12)), testing::StartsWith("7/15/2026 2:00:00"));
    unsetenv("TZ");
    tzset();
}

TEST(LocalizationUtility, ShortensWholeNumbers) {
    const std::tuple<int64_t, const char*, const char*> cases[] = {
        {999, "999", "999"},
        {1150, "1.15k", "1.15k"},
        {1999, "2k", "1.99k"},
        {-1500, "-1.5k", "-1.5k"},
        {999'999, "1000k", "999.9k"},
        {1'234'567, "1.23M", "1.23M"},
        {INT64_MIN, "-9.22Qi", "-9.22Qi"},
    };
    for (const auto& [amount, rounded, truncated] : cases) {
        EXPECT_EQ(Utility::FormatDecimal(amount, /*shortenDecimal=*/true, /*shortenToKilo=*/true), rounded);
        EXPECT_EQ(Utility::FormatTruncatedDecimal(amount, /*shortenDecimal=*/true, /*shortenToKilo=*/true), truncated);
    }
    EXPECT_EQ(Utility::FormatDecimal(999'999, /*shortenDecimal=*/true, /*shortenToKilo=*/false), "999,999");
    EXPECT_EQ(Utility::FormatDecimal(UINT64_MAX, NameOfNumber::NONE), "18,446,744,073,709,551,615");
    EXPECT_EQ(Utility::GetNameOfNumber(IndexToNameOfNumberMapping::BILLION), NameOfNumber::B_BILLION);
    EXPECT_EQ(Utility::GetNameOfNumber(IndexToNameOfNumberMapping{7}), NameOfNumber::NONE);
}

TEST(LocalizationUtility, WritesRealsPercentagesAndCounts) {
    for (const auto& [amount, text] : {std::pair{3.14159, "3.14"}, {12.345, "12.3"}, {9.994, "9.99"}, {9.995, "10"}})
        EXPECT_EQ(Utility::FormatDouble(amount), text);
    EXPECT_EQ(Utility::FormatPercentage(0.5f), "50.0%");
    EXPECT_EQ(Utility::FormatPercentage(-0.05f), "-5.00%");
    EXPECT_EQ(Utility::FormatPercentage(0.5f, 3, 2), "50.00%");
    EXPECT_EQ(Utility::FormatItemCount(2500, /*positiveZero=*/false, /*shortenDecimal=*/true, /*shortenToKilo=*/true),
              "×2.5k");
    EXPECT_EQ(Utility::FormatItemCount(0), "0");
    EXPECT_EQ(Utility::FormatItemCount(0, /*positiveZero=*/true), "×0");
    EXPECT_EQ(Utility::FormatItemCount(-3, /*positiveZero=*/true), "-3");
}

TEST(LocalizationUtility, FollowsTheLanguage) {
    const char* sheet =
        "Key,German [de],Japanese [ja]\n{0}k,{0} Tsd.\n{0} days,,{0}日\n{1} hour,,{1}時間\n{2}m,{2} Min.";
    const ManualClock clock;
    const ScopedLanguage german("de", sheet);
    EXPECT_EQ(Utility::FormatDecimal(1500, /*shortenDecimal=*/true, /*shortenToKilo=*/true), "1,5 Tsd.");
    EXPECT_EQ(Utility::FormatDecimal(1500), "1.500");
    EXPECT_EQ(Utility::TimestampToTimeSince(clock.UtcNow().ToUnixSeconds() - 120, true), "2 Min.");
    const ScopedLanguage japanese("ja", sheet);
    EXPECT_EQ(Utility::FormatFullTimeSpan(Span(2, 1, 0, 0)), "2日1時間");
}

} // namespace
} // namespace Nuvo
