/*
 * Checks the helpers for text, dates, numbers and files at their edges, mostly as single lines or
 * tables with the exact result expected. Text positions are counted in UTF-16 units or in bytes,
 * depending on the function. Tests that depend on time or the disk bring their own clock, time
 * zone or temporary folder, so the machine's settings don't decide the result.
 */
#include "runtime/clock.h"
#include "runtime/files.h"
#include "runtime/format.h"
#include "runtime/numeric.h"
#include "runtime/regex.h"
#include "runtime/unicode.h"
#include "tests/support/temp_folder.h"

#include <gmock/gmock.h>

namespace Engine {
namespace {

NAMED_ENUM(Side, Left, TopRight = 0x10);

TEST(Format, Numbers) {
    // Rounding goes by the decimal digits, with halves away from zero: 2.675 gives 2.68 although
    // the double lies slightly below it. A negative number that rounds to zero loses its sign.
    // Widths count characters, not bytes, so é gets two spaces for a width of 3.
    const std::tuple<const char*, Value, const char*> cases[] = {
        {"{0:n0}", 1234567, "1,234,567"},
        {"{0:n0}", INT64_MIN, "-9,223,372,036,854,775,808"},
        {"{0:n0}", 999.5, "1,000"},
        {"{0:N}", -0.001, "0.00"},
        {"{0:0.##}", 2.675, "2.68"},
        {"{0:0.#}", 3.04f, "3"},
        {"{0:0.0}", 0.05, "0.1"},
        {"{0:#,##0.00} B", 1234, "1,234.00 B"},
        {"{0:D2}", -5, "-05"},
        {"{0:x2}", 10, "0a"},
        {"{0:P1}", 0.1234f, "12.3 %"},
        {"{0}", 0.1f, "0.1"},
        {"{0}", 1e21, "1E+21"},
        {"{0}", 0.0001, "0.0001"},
        {"{0}", 1000000, "1000000"},
        {"{{{0,3}|{0,-3}}}", "é", "{  é|é  }"},
        {"{0}", true, "True"},
        {"[{0}]", nullptr, "[]"},
    };
    for (const auto& [pattern, argument, expected] : cases)
        EXPECT_EQ(Format(pattern, argument), expected) << pattern;
    EXPECT_EQ(Format("{0} {1}", Side::TopRight, static_cast<Side>(3)), "TopRight 3");
    EXPECT_EQ(TryParseEnum<Side>("top_right"), Side::TopRight);
    for (const char* bad : {"{1}", "{0", "}", "{}", "{x}", "{0:Q}", "{0:D}", "{0,99999999}"})
        EXPECT_THROW(Format(bad, 1.5), FormatError) << bad;
}

TEST(Format, Cultures) {
    const Culture english = Culture::ForLanguage("en");
    const Culture german = Culture::ForLanguage("de");
    const DateTime date(2026, 3, 9, 15, 4, 5);
    EXPECT_EQ(english.Name(), "en-US");
    EXPECT_EQ(Format(english, "{0} {1:P0}", date, 0.5), "3/9/2026 3:04:05 PM 50%");
    EXPECT_EQ(Format(german, "{0:N1} {1:d MMMM}", 1234.56, date), "1.234,6 9 März");
    EXPECT_EQ(Format(Culture::ForLanguage("hi"), "{0:n0}", 12345678), "1,23,45,678");
    EXPECT_EQ(english.ToTitleCase("it's a NASA tEst-run"), "It's A NASA Test-Run");
    EXPECT_EQ(Culture::ForLanguage("tr").ToUpper("i"), "İ");
    // By bytes, é would come after Z.
    EXPECT_LT(english.Compare("é", "Z"), 0);
    EXPECT_THROW(Culture::ForLanguage("qq"), ArgumentError);
}

TEST(Unicode, CountsUtf16UnitsAndNeverSplitsAPair) {
    const std::string text = "a\U0001F600é";
    EXPECT_EQ(Utf16Length(text), 4);
    // The units are one for a, two for the emoji and one for é. A cut after two units would split
    // the pair, so its first half is left out.
    EXPECT_EQ(Utf16Substring(text, 0, 2), "a");
    EXPECT_EQ(Utf16Substring(text, 3), "é");
    EXPECT_EQ(FromUtf16(ToUtf16(text)), text);
    EXPECT_EQ(FromUtf16(ToUtf16(text).substr(0, 2)), "a\uFFFD");
    // The first two bytes can't be part of a character and are replaced one by one, whereas the
    // cut-off start of a longer character is replaced as a whole.
    EXPECT_EQ(SanitizeUtf8("\xC0\xAF-\xF0\x9F"), "\uFFFD\uFFFD-\uFFFD");
    EXPECT_EQ(Trim("\u00A0 a b\n"), "a b");
}

TEST(Regex, MatchesReplacesAndGivesUp) {
    EXPECT_EQ(Regex("<.*?>").Replace("é<b>x</b>", "$1"), "é$1x$1");
    const std::optional<RegexMatch> match = Regex(R"((x)?(\d+))").Match("é42");
    // The position is in bytes, and é takes two. A group that took no part is nullopt, which
    // differs from an empty match.
    EXPECT_EQ(match->position, 2u);
    EXPECT_EQ(match->groups, (std::vector<std::optional<std::string>>{"42", std::nullopt, "42"}));
    EXPECT_TRUE(Regex("^$").IsMatch({}));
    EXPECT_THROW(Regex("("), ArgumentError);
    // The sixty letters can be split among the nested repeats in exponentially many ways, so the
    // search has to give up with an error.
    EXPECT_THROW(Regex("(a+)+$").IsMatch(std::string(60, 'a') + "!"), Error);
}

TEST(DateTime, CalendarRangeAndClock) {
    EXPECT_EQ(DateTime::MaxValue().ToString("o"), "9999-12-31T23:59:59.9999999Z");
    // The moment is 23:59:59.9985, and fff cuts off the rest instead of rounding it.
    EXPECT_EQ(DateTime::FromUnixSeconds(-0.0015).ToString("yyyy-MM-dd HH:mm:ss.fff"), "1969-12-31 23:59:59.998");
    EXPECT_EQ(DateTime::TryParse("2024-02-29T01:30:00+01:30"), DateTime(2024, 2, 29));
    EXPECT_EQ(DateTime::TryParse("2023-02-29"), std::nullopt);
    EXPECT_THROW(DateTime::MaxValue().AddSeconds(1), ArgumentOutOfRangeError);
    EXPECT_THROW(DateTime() - TimeSpan::MinValue(), ArgumentOutOfRangeError);
    EXPECT_THROW(TimeSpan::FromSeconds(NAN), OverflowError);
    EXPECT_EQ(TimeSpan::FromSeconds(-93784.5).ToString(), "-1.02:03:04.5000000");

    ManualClock clock(DateTime(2026, 1, 1), TimeSpan::FromHours(2));
    const Stopwatch stopwatch = Stopwatch::StartNew();
    clock.AdvanceSeconds(90);
    EXPECT_EQ(DateTime::Now().ToString("T"), "02:01:30");
    EXPECT_EQ(DateTime::Now().ToUnixSeconds(), DateTime::UtcNow().ToUnixSeconds());
    // Setting the date back doesn't touch the stopwatch, which counts only the 90 seconds
    // advanced.
    clock.SetUtcNow(DateTime(2020, 1, 1));
    EXPECT_EQ(stopwatch.Elapsed().TotalSeconds(), 90);
}

TEST(DateTime, ALocalTimeThatIsLeftOutIsTheMomentWhenClocksGoForward) {
    // Under this rule clocks jump from 00:00 to 01:00 as Saturday, 5 September 2026 ends, so the
    // midnight below doesn't exist. It is read with the offset before the jump, four hours, which
    // gives 04:00 UTC. The call to tzset makes the C library take up the changed TZ.
    setenv("TZ", "CLT4CLST,M9.1.6/24,M4.1.6/24", 1);
    tzset();
    const DateTime midnight(2026, 9, 6, 0, 0, 0, DateTimeKind::Local);
    EXPECT_EQ(midnight.ToUniversalTime(), DateTime(2026, 9, 6, 4));
    EXPECT_EQ(midnight.AddSeconds(-1).ToUniversalTime(), DateTime(2026, 9, 6, 3, 59, 59));
    unsetenv("TZ");
    tzset();
}

TEST(Numeric, EdgesAreDefined) {
    EXPECT_EQ(RoundToInt(2.5f), 2);
    EXPECT_EQ(RoundToInt(-3.5), -4);
    EXPECT_EQ(SaturatingCast<int32_t>(2147483648.0f), INT32_MAX);
    EXPECT_EQ(SaturatingCast<int64_t>(NAN), 0);
    EXPECT_EQ(SaturatingCast<uint32_t>(-1), 0u);
    // The product (2^31 - 1) * 31 leaves 2^31 - 31 when it wraps at 2^32.
    EXPECT_EQ(WrappingMultiply(INT32_MAX, 31), 2147483617);
    EXPECT_EQ(Divide(INT32_MIN, -1), INT32_MIN);
    EXPECT_THROW(Divide(1, 0), ArgumentError);
}

TEST(Files, AreReplacedWholeOrNotAtAll) {
    namespace fs = std::filesystem;
    const TempFolder folder;
    const fs::path path = folder.Path() / "inner" / "token";
    WriteFileAtomically(path, "old");
    WriteFileAtomically(path, "new", FileAccess::OwnerOnly);
    EXPECT_EQ(ReadFile(path), "new");
    EXPECT_EQ(fs::status(path).permissions(), fs::perms::owner_read | fs::perms::owner_write);
    // The target is a folder, so the write fails. The count below shows that no temporary file
    // stays behind next to it.
    EXPECT_THROW(WriteFileAtomically(path.parent_path(), "x"), IoError);
    EXPECT_EQ(std::distance(fs::directory_iterator(folder.Path()), {}), 1);
    EXPECT_THROW(ReadFile(folder.Path()), IoError);
}

} // namespace
} // namespace Engine
