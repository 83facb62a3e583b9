/*
 * Checks that records described through Fields are read and written back without loss. Each sample
 * record lists its members in a static Describe, and Item also picks the type to create from the
 * data, so one dictionary can hold several kinds. Several tests give the same input to FromJson
 * and FromValue, which have to agree on results and messages. The read context decides about
 * faults: the default throws, a lenient one leaves out the spoilt row and logs it, and a strict
 * one collects unknown members.
 */
#include "runtime/fields.h"
#include "tests/support/log_capture.h"

#include <gmock/gmock.h>

namespace Engine {
namespace {

using testing::ElementsAre;
using testing::ThrowsMessage;

NAMED_ENUM(Rarity, COMMON = 1, VERY_RARE, CURSED = -1);

struct Item : Object {
    static void Describe(Fields<Item>& fields);

    int type = 0;
    Rarity rarity = Rarity::COMMON;
};

/// The first base class of `Token`. It makes sure that `Item`, the second one, doesn't begin at the same address as
/// `Token`.
struct Tagged {
    virtual ~Tagged() = default;
    int64_t tag = 0;
};

struct Token : Tagged, Item {
    static void Describe(Fields<Token>& fields) {
        // Inherit brings in the fields of Item, and the alias is a second name to read by. Index
        // runs once the members are filled, so tag can be derived from seconds.
        fields.Inherit<Item>().Add("seconds", &Token::seconds).Alias("s", &Token::seconds).AfterRead(&Token::Index);
    }
    void Index() { tag = seconds; }

    int seconds = 0;
};

struct Chest : Item {};

void Item::Describe(Fields<Item>& fields) {
    fields.Add("type", &Item::type).Add<ByName>("rarity", &Item::rarity);
    // The choice is made from the raw data, before an object exists. A type other than 1 or 2, or
    // none at all, gives a plain Item.
    fields.ChooseAmong<Token, Chest>([](const DictionaryRef& data, ReadContext&) -> Ref<Item> {
        if (data.Get("type") == 1)
            return New<Token>();
        return data.Get("type") == 2 ? New<Chest>() : New<Item>();
    });
}

struct World {
    static void Describe(Fields<World>& fields) {
        fields.Add("items", &World::items)
            .Add("curve", &World::curve)
            .Add("odds", &World::odds)
            .Add("tags", &World::tags)
            .Add("prize", &World::prize)
            .Add("ends", &World::ends)
            .Add("age", &World::age)
            .Property("level", &World::Level, &World::SetLevel);
    }
    int Level() const { return level; }
    void SetLevel(int value) { level = value; }

    Dictionary<int64_t, Ref<Item>> items;
    Dictionary<float, bool> curve;
    Dictionary<Rarity, uint64_t> odds;
    std::optional<std::vector<std::string>> tags;
    // Two layers tell three states apart: an empty optional is an absent member, an optional with
    // a null reference is an explicit null, and otherwise there is an item.
    std::optional<Ref<Item>> prize;
    DateTime ends;
    double age = 7;
    int level = 3;
};

struct Offer : Object {
    static void Describe(Fields<Offer>& fields) {
        fields.Add("id", &Offer::id).Add("costs", &Offer::costs).Add("steps", &Offer::steps);
    }

    int id = 0;
    std::vector<Ref<Offer>> costs;
    Dictionary<int, int> steps;
};

struct Shop : Object {
    static void Describe(Fields<Shop>& fields) {
        fields.Add("best", &Shop::best)
            .Add("listed", &Shop::listed)
            .Add("by_id", &Shop::byId)
            .Add("by_owner", &Shop::byOwner)
            .Add("by_town", &Shop::byTown)
            .Add("prices", &Shop::prices);
    }

    Ref<Offer> best;
    std::vector<Ref<Offer>> listed;
    Dictionary<std::string, Ref<Offer>> byId;
    Dictionary<int, Dictionary<int, Ref<Offer>>> byOwner;
    Dictionary<int, Dictionary<int, std::vector<Ref<Offer>>>> byTown;
    // The optional makes each inner dictionary one row: a bad price under "1" drops the whole of
    // "1", whereas byOwner loses just the bad offer.
    Dictionary<int, std::optional<Dictionary<int, int>>> prices;
};

TEST(Fields, ReadAndWriteBack) {
    const std::string text = R"({"items":{"7":{"type":1,"rarity":"VERY_RARE","seconds":60},"5":null,)"
                             R"("6":{"type":2,"rarity":99}},"curve":{"0.1":true},"odds":{"-1":18446744073709551615},)"
                             R"("tags":[],"prize":null,"ends":1700000000.5,"age":1.5,"level":4})";
    const World world = FromJson<World>(text);
    EXPECT_EQ(world.items.At(7).Cast<Token>()->tag, 60);
    EXPECT_EQ(world.items.At(7)->rarity, Rarity::VERY_RARE);
    EXPECT_TRUE(world.items.At(6).Is<Chest>());
    // Enum keys are written as numbers, so "-1" is CURSED. Its value is the largest uint64_t,
    // which a detour through a double would change.
    EXPECT_TRUE(world.odds.Contains(Rarity::CURSED));
    EXPECT_EQ(ToJson(world), text);
    EXPECT_EQ(ToJson(FromValue<World>(Json::Parse(text))), text);
    // The closing brace comes last, so each shorter prefix is incomplete and has to be refused,
    // whatever token the cut falls in.
    for (size_t length = 0; length < text.size(); ++length)
        EXPECT_THROW(FromJson<World>(text.substr(0, length)), DataError) << length;
    for (const DateTime date : {DateTime::MinValue(), DateTime::MaxValue()})
        EXPECT_EQ(FromJson<DateTime>(ToJson(date)), date);
}

TEST(Fields, ANumberTooCloseToZeroIsZero) {
    // Both numbers are closer to zero than the smallest double. Losing them to zero is accepted,
    // but 1e400 is beyond the largest double and is an error.
    for (const std::string text : {"1e-400", "-12.5E-999"})
        EXPECT_EQ(FromJson<double>(text), Json::Parse(text).As<double>()) << text;
    EXPECT_THROW(FromJson<double>("1e400"), DataError);
}

TEST(Fields, AbsentNullAndEmptyStayDistinct) {
    const World absent = FromJson<World>("{}");
    EXPECT_EQ(absent.level, 3);
    EXPECT_FALSE(absent.tags || absent.prize);
    EXPECT_FALSE(ToValue(absent).AsDictionary().Contains("prize"));
    const std::string text = R"({"level":null,"age":null,"tags":null,"prize":null})";
    for (const World& null : {FromJson<World>(text), FromValue<World>(Json::Parse(text))}) {
        // Null leaves plain numbers at their defaults: 3 + 7 = 10.
        EXPECT_EQ(null.level + null.age, 10) << "which cannot be null";
        EXPECT_FALSE(null.tags);
        EXPECT_TRUE(null.prize && !*null.prize);
    }
}

TEST(Fields, AListLeavesOutARecordThatIsNull) {
    LogCapture log;
    const std::string text = R"({"1":[{"type":1},null,{"type":2}]})";
    using Lists = Dictionary<int, std::vector<Ref<Item>>>;
    // The null at index 1 is dropped, so the Chest moves from index 2 to 1. The logged path keeps
    // the index that the null has in the data.
    for (const Lists& lists : {FromJson<Lists>(text, "items"), FromValue<Lists>(Json::Parse(text), "items")})
        EXPECT_TRUE(lists.At(1).at(1).Is<Chest>());
    const std::string line = "Left out of its list, since it is null: items.1.1";
    EXPECT_THAT(log.TakeWarnings(), ElementsAre(line, line));
    EXPECT_EQ(FromJson<std::vector<std::optional<int>>>("[1,null]").size(), 2) << "where null says something";
}

TEST(Fields, InALenientContextASpoiltRowCostsOnlyItselfAndGoesWhole) {
    // Each case holds the input, what a lenient read must keep of it and the number of errors
    // logged. In the first, the rows with {}, 5 and "x" are lost, which makes three errors and
    // leaves ids 1 and 3.
    const std::tuple<const char*, const char*, size_t> cases[] = {
        {R"({"listed": [{"id": 1}, {"id": {}}, 5, {"id": 3}, {"id": "x"}]})", R"({"listed": [{"id": 1}, {"id": 3}]})",
         3},
        {R"({"listed": [5]})", "{}", 1},
        {R"({"by_id": {"7.a": {"id": []}, "8": null, "9": {"id": 9}}})", R"({"by_id": {"8": null, "9": {"id": 9}}})",
         1},
        {R"({"by_id": {"gems": {"id": []}, "gold": {"id": 8}}})", R"({"by_id": {"gold": {"id": 8}}})", 1},
        {R"({"by_owner": {"1": {"2": {"id": []}, "x": {}, "3": {"id": 3}}}})",
         R"({"by_owner": {"1": {"3": {"id": 3}}}})", 2},
        {R"({"by_owner": {"1": 5, "x": {}, "2": {"3": {"id": 3}}}})", R"({"by_owner": {"2": {"3": {"id": 3}}}})", 2},
        {R"({"by_town": {"1": {"2": [{"id": []}, {"id": 2}], "3": [{"id": 3}]}}})",
         R"({"by_town": {"1": {"2": [{"id": 2}], "3": [{"id": 3}]}}})", 1},
        {R"({"prices": {"1": {"2": "x", "3": 3}, "4": {"5": 5}}})", R"({"prices": {"4": {"5": 5}}})", 1},
        {R"({"listed": [{"id": 1, "costs": [{"id": 2}, {"id": {}}]}, {"id": 4}]})", R"({"listed": [{"id": 4}]})", 1},
        {R"({"listed": [{"id": 1, "steps": {"60": {}}}, {"id": 4}]})", R"({"listed": [{"id": 4}]})", 1},
    };
    LogCapture log;
    for (const auto& [text, whatIsLeft, errorCount] : cases) {
        const Value data = Json::Parse(text);
        LenientReadContext context("shop");
        EXPECT_EQ(ToJson(FromValue<Shop>(data, context)), ToJson(FromJson<Shop>(whatIsLeft))) << text;
        // Taking the errors also clears them, so the next case counts from zero and the capture
        // doesn't fail the test when it ends.
        EXPECT_EQ(log.TakeErrors().size(), errorCount) << text;
        EXPECT_THROW(FromValue<Shop>(data), DataError) << text;
    }
    // These faults lie outside any row that could be left out: in best, which is a single
    // reference, in listed itself or at the root. Even a lenient read then throws.
    for (const char* text :
         {R"({"best": {"id": {}}})", R"({"best": {"steps": {"60": "x", "90": 1}}})", R"({"listed": 5})", "[]"}) {
        LenientReadContext context;
        EXPECT_THROW(FromValue<Shop>(Json::Parse(text), context), DataError) << text << " has no such row";
    }
    LenientReadContext context("shop");
    // The outermost row goes, not just the nested cost, so the offer isn't kept with part of its
    // costs missing. The message names both the row and the exact fault.
    FromValue<Shop>(Json::Parse(R"({"listed": [{"costs": [{"id": []}]}]})"), context);
    EXPECT_THAT(log.TakeErrors(), ElementsAre("Left out shop.listed.0, since it cannot be read. "
                                              "shop.listed.0.costs.0.id: expected a number, found a list"));
}

TEST(Fields, ListUnknownMembersOnRequest) {
    StrictReadContext context("items");
    // The alias s is a known name, and its text "2.5" is cut to 2. The name secnods matches
    // nothing and is recorded with its path.
    const auto items = FromJson<Dictionary<int, Ref<Item>>>(R"({"1":{"type":1,"s":"2.5","secnods":1}})", context);
    EXPECT_EQ(items.At(1).Cast<Token>()->seconds, 2);
    EXPECT_THAT(context.unknownMembers, ElementsAre("items.1.secnods"));
}

TEST(Fields, ErrorsNameTheirPath) {
    const std::pair<const char*, const char*> cases[] = {
        {R"({"items":{"12":{"rarity":[]}}})", "world.items.12.rarity: expected a number, found a list"},
        {R"({"items":{"12":{"rarity":"odd"}}})", "world.items.12.rarity: 'odd' is not a Rarity"},
        {R"({"items":{"x":{}}})", "world.items.x: expected a number, found a text"},
        {R"({"items":{"1":5}})", "world.items.1: expected Item, found a number"},
        {R"({"tags":["a",{}]})", "world.tags.1: expected a text, found a dictionary"},
        {R"({"level":4294967296})", "world.level: the number is out of range"},
        {R"({"ends":1e18})", "world.ends: the date is out of range"},
        {"[]", "world: expected a dictionary, found a list"},
    };
    for (const auto& [text, message] : cases) {
        EXPECT_THAT([&] { FromJson<World>(text, "world"); }, ThrowsMessage<DataError>(message));
        EXPECT_THAT([&] { FromValue<World>(Json::Parse(text), "world"); }, ThrowsMessage<DataError>(message));
    }
}

} // namespace
} // namespace Engine
