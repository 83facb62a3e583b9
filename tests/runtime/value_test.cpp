/*
 * Covers Value, which holds numbers, texts, containers and objects behind one interface, and Json,
 * which turns text into values and back. Numbers convert only without loss, and copies of a value
 * share its containers until they are cloned. JSON keeps the order of members and the form of
 * numbers through a round trip. Broken characters are replaced, but broken structure throws an
 * error that names its place.
 */
#include "runtime/date_time.h"
#include "runtime/json.h"

#include <gmock/gmock.h>

namespace Engine {
namespace {

using testing::HasSubstr;
using testing::ThrowsMessage;

TEST(Value, NumbersConvertOnlyWhenNothingIsLost) {
    EXPECT_EQ(Value(int64_t{7}).As<int>(), 7);
    EXPECT_EQ(Value(7.0).As<uint64_t>(), 7u);
    EXPECT_EQ(Value(7), Value(7.0f));
    // Both have the same 64 bits, so the comparison has to respect the sign.
    EXPECT_NE(Value(UINT64_MAX), Value(-1));
    // A fraction, numbers beyond int, a text and null are refused alike. The text "7" isn't
    // parsed.
    for (const Value& bad : {Value(7.5), Value(INT64_MAX), Value(UINT64_MAX), Value(1e300), Value("7"), Value()})
        EXPECT_THROW(bad.As<int>(), InvalidCastError) << bad.ToString();
    EXPECT_FALSE(Value(-1).Is<uint32_t>());
}

TEST(Value, HoldsObjectsStructsCallbacksAndVectors) {
    const Ref<Object> object = New<Object>();
    int calls = 0;
    const DictionaryRef data{{"object", object},
                             {"date", DateTime(2026, 5, 1)},
                             {"call", Callback<>([&] { ++calls; })},
                             {"ids", std::vector<int>{1, 2}},
                             {"none", std::optional<int>()},
                             {"map", Value::Box(Dictionary<int, int>{{1, 2}})}};
    EXPECT_EQ(data.Get("object").As<Handle<Object>>(), object);
    EXPECT_EQ(data.Get("date"), Value(DateTime(2026, 5, 1)));
    EXPECT_FALSE(data.Get("date").Is<TimeSpan>());
    data.Get("call").As<Callback<>>()();
    EXPECT_EQ(calls, 1);
    EXPECT_EQ(data.Get("ids").As<std::vector<int64_t>>(), (std::vector<int64_t>{1, 2}));
    EXPECT_EQ(data.Get("none").As<std::optional<int>>(), std::nullopt);
    EXPECT_FALSE(data.Get("absent").As<Ref<Object>>());
    EXPECT_EQ((data.Get("map").As<Dictionary<int, int>>().At(1)), 2);
    EXPECT_NE(data.Get("map").GetHashCode(), Value::Box(Dictionary<int, int>()).GetHashCode());
    EXPECT_THROW(Json::Write(data), DataError);
}

TEST(Value, ContainersAreSharedUntilCloned) {
    const DictionaryRef data{{"list", ListRef{1}}, {"0", "a text too long to be stored in place"}};
    const Value copy = data;
    const Value clone = copy.DeepClone();
    data.Get("list").AsList().Add(2);
    EXPECT_EQ(copy.Get("list"), Value(ListRef{1, 2}));
    EXPECT_EQ(clone.Get("list"), Value(ListRef{1}));
    EXPECT_THROW(data.Get("list").AsList()[2], ArgumentOutOfRangeError);

    // The right side is evaluated first, so data["0"] is looked up before the left side adds a key
    // and may make the table grow. The long text must survive that in each of the 39 rounds.
    for (int i = 1; i < 40; ++i)
        data[std::to_string(i)] = data["0"];
    EXPECT_EQ(data.Get("39"), data.Get("0"));
}

TEST(Json, KeepsOrderAndExactNumbers) {
    const std::string text = R"({"z":18446744073709551615,"a":[-9223372036854775808,0.1,1700000000.0,1e+300],)"
                             R"("t":"\"é\n\u0001","n":null,"o":{"b":true}})";
    const Value value = Json::Parse("\xEF\xBB\xBF" + text);
    EXPECT_EQ(Json::Write(value), text);
    EXPECT_EQ(Json::Write(0.1f), "0.1");
    EXPECT_EQ(*Json::Select(value, "o.b"), Value(true));
    // A member that is null still counts as found, so the pointer isn't null. Going on through it
    // finds nothing.
    EXPECT_NE(Json::Select(value, "n"), nullptr);
    EXPECT_EQ(Json::Select(value, "n.x"), nullptr);
}

TEST(Json, BrokenUnicodeDoesNotSpoilTheRest) {
    // A stray byte or half a pair becomes U+FFFD and a whole pair one character. After an escaped
    // backslash, ud83d is plain text.
    EXPECT_EQ(Json::Parse("[\"a\xFF\", \"\\ud83d!\", \"\\ud83d\\ude00\", \"\\\\ud83d\"]"),
              Value(ListRef{"a\uFFFD", "\uFFFD!", "\U0001F600", "\\ud83d"}));
}

TEST(Json, FaultsNameTheirPlace) {
    // Columns count from 1: after two spaces, "a" in quotes and another space, the unexpected 1 is
    // at column 7. The last text has to meet a depth limit before 100000 levels can exhaust the
    // stack.
    const std::pair<std::string, const char*> cases[] = {
        {"", "a.json: line 1, column 1: expected a value"},
        {"{\n  \"a\" 1}", "line 2, column 7: expected ':'"},
        {"[1, 2", "column 6: expected ',' or ']'"},
        {"{\"a\": \"cut", "the text is not closed"},
        {"\"\\", "the text is not closed"},
        {"{} x", "expected the end"},
        {"[99999999999999999999]", "out of range"},
        {std::string(100000, '[') + std::string(100000, ']'), "nested too deeply"},
    };
    for (const auto& [text, message] : cases)
        EXPECT_THAT([&] { Json::Parse(text, "a.json"); }, ThrowsMessage<DataError>(HasSubstr(message)));
}

} // namespace
} // namespace Engine
