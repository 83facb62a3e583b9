/*
 * Pins down the results of small helpers for time, hashing, text, numbers, geometry and
 * compression, mostly at their edges: halves, empty input, characters outside ASCII, limits and
 * malformed text. The tests share no state apart from the Mood enum, and call the helpers
 * directly. Where a helper reports a problem by logging instead of throwing, a LogCapture collects
 * the errors.
 */
#include "foundation/utility/base_utility.h"
#include "foundation/utility/common_enum_utils.h"
#include "foundation/utility/encoding_utilities.h"
#include "foundation/utility/math_utility.h"
#include "foundation/utility/property_utility.h"
#include "foundation/utility/quillon_formatter.h"
#include "foundation/utility/reflection_utils.h"
#include "foundation/utility/roman_numeral_utility.h"
#include "foundation/utility/string_extension.h"
#include "foundation/utility/zip_extensions.h"
#include "tests/support/log_capture.h"

#include <gmock/gmock.h>

namespace Nuvo {
namespace {

using testing::ElementsAre;

// The largest value is neither first nor last, and LOW would win if the values were compared as
// unsigned numbers.
NAMED_ENUM(Mood, LOW = -5, HIGH = 3, FAIR = 2);

static_assert(ReflectionUtils::IsNullableType<std::optional<int>>() && !ReflectionUtils::IsNullableType<int>());
static_assert(ReflectionUtils::IsGenericType<std::vector<int>>() && !ReflectionUtils::IsGenericType<Value>());

TEST(BaseUtility, TimestampsKeepMilliseconds) {
    // The time is rounded to the nearest millisecond: 0.4 ms becomes 0 and 0.5 ms becomes 1.
    EXPECT_EQ(BaseUtility::TimestampToDateTime(1.0004).Millisecond(), 0);
    EXPECT_EQ(BaseUtility::TimestampToDateTime(1.0005).Millisecond(), 1);
    // A quarter has an exact binary form, so the round trip can be compared without a tolerance.
    EXPECT_EQ(BaseUtility::DateTimeToTimestamp(BaseUtility::TimestampToDateTime(1'790'000'000.25)), 1'790'000'000.25);
    EXPECT_THROW(BaseUtility::TimestampToDateTime(1e15), ArgumentOutOfRangeError);
}

TEST(BaseUtility, HashesAsTheServerDoes) {
    EXPECT_EQ(BaseUtility::CalculateMD5Hash("abc"), "900150983CD24FB0D6963F7D28E17F72");
    // A character outside ASCII is hashed as a question mark, so different texts can share a hash.
    EXPECT_EQ(BaseUtility::CalculateMD5Hash("café"), BaseUtility::CalculateMD5Hash("caf?"));
    // Each number becomes eight bytes in two's complement, lowest byte first: -255 is
    // 0xFFFFFFFFFFFFFF01.
    EXPECT_THAT(EncodingUtilities::GetByteArrayFromLongList({-255}), ElementsAre(1, 255, 255, 255, 255, 255, 255, 255));
    EXPECT_EQ(EncodingUtilities::GetBase64EncodedLongList({}), "1B2M2Y8AsgTpgAmY7PhCfg==");
    // Starting from 487, each step multiplies by 31 and adds the element: 15098 after the 1, then
    // 468036 after the -2.
    EXPECT_EQ(BaseUtility::GetSequenceHashCode(std::vector{1, -2}), (487 * 31 + 1) * 31 - 2);
}

TEST(BaseUtility, WritesDictionariesAndCountsWords) {
    const DictionaryRef data{{"a", 1}, {"b", 2}, {"c", nullptr}};
    EXPECT_EQ(BaseUtility::DictToString(data), "a : 1\nb : 2\nc : <null>");
    // Wrapped in a Value, the same dictionary is written without line breaks.
    EXPECT_EQ(BaseUtility::DictToString(Value(data)), "a : 1b : 2c : <null>");
    EXPECT_EQ(BaseUtility::DictToString(std::optional<DictionaryRef>()), "<null>");
    // The first two lines have 6 characters each with their line breaks, so they fill the limit of
    // 12 exactly and the third starts a new piece.
    EXPECT_THAT(BaseUtility::DictToStrings(data, 12), ElementsAre("a : 1\nb : 2\n", "c : <null>\n"));
    // A line longer than the limit is not cut. It starts a new piece, which leaves the first piece
    // empty.
    EXPECT_THAT(BaseUtility::DictToStrings(data, 5), ElementsAre("", "a : 1\n", "b : 2\n", "c : <null>\n"));
    EXPECT_EQ(BaseUtility::WordCount("  one\u2003two\n three "), 3);
}

TEST(MiscUtility, MinPassesOverWhatIsMissing) {
    const std::optional<int> none, one = 1;
    EXPECT_EQ(MiscUtility::Min(none, 2), 2);
    EXPECT_EQ(MiscUtility::Min(one, none), 1);
    // Zero is a value like others and wins; only an empty optional is passed over.
    EXPECT_EQ(MiscUtility::Min(one, 0), 0);
    EXPECT_EQ(MiscUtility::Min(none, none), none);
}

TEST(MiscUtility, FormatColorStopsAtBadMarkup) {
    struct Palette : IColorProvider {
        Color GetColor(int id) const override { return id == 3 ? Color::Red() : Color::Clear(); }
    } palette;
    // The markup is a text and a colour number, set off by three marks. Number 3 gives red tags,
    // while number 0 gives the clear colour, for which the text is written without tags.
    EXPECT_EQ(MiscUtility::FormatColor("a [fc]b[fc]3[fc] [fc]c[fc]0[fc].", false, palette),
              "a <color=#ff0000ff>b</color> c.");
    LogCapture log;
    // With true, the colours are dropped. The second group lacks its last mark, so it stays as it
    // was and an error is logged.
    EXPECT_EQ(MiscUtility::FormatColor("[fc]b[fc]3[fc] [fc]c[fc]3", true, palette), "b [fc]c[fc]3");
    EXPECT_EQ(MiscUtility::FormatColor("[fc]b[fc]x[fc]", false, palette), "[fc]b[fc]x[fc]");
    EXPECT_EQ(log.TakeErrors().size(), 2u);
}

TEST(RomanNumerals, OnlyTheGreedyFormGoesBeyondTheRange) {
    EXPECT_EQ(RomanNumeralUtility::IntToRoman(1994), "MCMXCIV");
    EXPECT_THROW(RomanNumeralUtility::IntToRoman(4000), ArgumentOutOfRangeError);
    // The greedy form repeats M as often as needed: MMMM, CD, XL, IX for 4000, 400, 40 and 9.
    EXPECT_EQ(MiscUtility::ToRomanNumeral(4449), "MMMMCDXLIX");
}

TEST(CommonEnumUtils, KnowsNamesAndTheLargestValue) {
    Dictionary<Mood, std::string> names;
    CommonEnumUtils::InitEnumStringCache(names);
    EXPECT_EQ(names.At(Mood::LOW), "LOW");
    EXPECT_EQ(CommonEnumUtils::GetLargestEnumValue<Mood>(), 3);
}

TEST(MathUtility, IntersectsLines) {
    const Vector2 a{1, 1}, b{5, 1}, c{2, 0}, d{2, 2};
    EXPECT_EQ(MathUtility::GetIntersection(a, b, c, d), (Vector2{2, 1}));
    // The lines meet at (2, 1), which is 1 of 4 units along the first and 1 of 2 along the second.
    EXPECT_EQ(MathUtility::GetParametricLineIntersectionValues(a, b, c, d), (Vector2{0.25f, 0.5f}));
    // With this end the second line is parallel to the first. No error is raised, so a caller has
    // to check that the result is finite.
    EXPECT_FALSE(std::isfinite(MathUtility::GetIntersection(a, b, c, {3, 0}).x));
}

TEST(PropertyUtility, NotANumberIsNoChangeFromItself) {
    float value = 1;
    EXPECT_TRUE(PropertyUtility::SetStruct(value, NAN));
    // NaN is unequal to itself, so a plain comparison would report a change at each call.
    EXPECT_FALSE(PropertyUtility::SetStruct(value, NAN));
}

TEST(StringExtension, ChopsBetweenCharacters) {
    // Lengths count UTF-16 units, of which the emoji takes two. It would make the first piece 4
    // long, so it moves to the next.
    EXPECT_THAT(StringExtension::Chop("éé😀abc", 3), ElementsAre("éé", "😀a", "bc"));
    // A character longer than the limit still comes out whole.
    EXPECT_THAT(StringExtension::Chop("😀a", 1), ElementsAre("😀", "a"));
    EXPECT_THAT(StringExtension::Chop("a", 0), ElementsAre());
}

TEST(StringExtension, RecasesAndStripsTags) {
    EXPECT_EQ(StringExtension::ToTitleCase("the NASA story"), "The NASA Story");
    EXPECT_EQ(StringExtension::ToCamelCase("hello_BIG_world"), "HelloBigWorld");
    // Only a bracket followed by a letter or a slash opens a tag, and the tag has to close on the
    // same line.
    EXPECT_EQ(StringExtension::StripTags("<b>1 < 2</b> <3> <a\n>"), "1 < 2 <3> <a\n>");
}

TEST(QuillonFormatter, FillsKnownNamesOnceAndLeavesTheRest) {
    // The inserted value is not searched again, and its $1 is plain text. The part after the colon
    // does not stop a known name from being filled in.
    EXPECT_EQ(QuillonFormatter::QuillFormat({{"name", "{name}$1"}}, "{name}, {name:upper}, {x:y} {}"),
              "{name}$1, {name}$1, {x:y} {}");
}

TEST(ZipExtensions, CompressesTextsAndRefusesAnythingElse) {
    for (const std::string& text : {std::string(), std::string("{}"), std::string(100'000, 'x')})
        EXPECT_EQ(ZipExtensions::DecompressFromBase64(ZipExtensions::CompressToBase64(text) + "\n"), text);
    // This text was compressed by `gzip`.
    EXPECT_EQ(ZipExtensions::DecompressFromBase64("H4sIAAAAAAAAA8tIzcnJBwCGphA2BQAAAA=="), "hello");

    const std::string whole = ZipExtensions::CompressToBase64("hello");
    const std::string bomb = ZipExtensions::CompressToBase64(std::string(ZipExtensions::maxSize + 1, 'x'));
    // These fail for different reasons: no data, a character outside base64, bytes that are not
    // compressed, a stream cut short, and a text one byte longer than allowed.
    for (const std::string& text :
         {std::string(), std::string("?"), std::string("aGVsbG8="), whole.substr(0, 16), bomb})
        EXPECT_THROW(ZipExtensions::DecompressFromBase64(text), DataError) << text.substr(0, 20);
}

} // namespace
} // namespace Nuvo
