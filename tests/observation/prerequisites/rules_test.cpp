/*
 * Checks how prerequisite rules are read from JSON, evaluated, ordered and written back. A rule is
 * a leaf, which compares the value of an id with an operand, or an "all" or "any" group of rules.
 * Both have a short form, keyed by the operator, and a long form with a "type" number; either can
 * be read, and the long one is written. Evaluation looks ids up in a dictionary, numeric or
 * textual, and also yields the leaves that failed.
 */
#include "observation/prerequisites/prerequisite_set.h"
#include "runtime/fields.h"

#include <gmock/gmock.h>

namespace Nuvo {
namespace {

using testing::ElementsAre;

Ref<BasePrerequisite> Rule(std::string_view json) {
    return FromJson<Ref<BasePrerequisite>>(json);
}

TEST(PrerequisiteRules, CompareNumbersAndListTheLeavesThatFailed) {
    const struct {
        const char* json;
        bool met;
        // Holds the leaves that were tried and failed, in order and with repeats. An "all" stops
        // at its first failure and an "any" at its first success, so an "any" that is met can
        // still list the 3 it tried before. A rule whose id or operand has the wrong JSON type is
        // unmet without being listed.
        std::vector<int> unmetIds;
    } cases[] = {
        {R"({"eq": [" 1", 5, "ignored"]})", true, {}},
        {R"({"all": [{"ge": ["1", 5]}, {"le": ["1", 5]}, {"gt": ["2", 7]}, {"le": ["9", 0]}]})", true, {}},
        {R"({"any": [{"gt": ["1", 5]}, {"lt": ["1", 5]}, {"ne": ["9", 0]}, {"il": ["1", 5]}]})", false, {1, 1, 9, 1}},
        {R"({"all": [{"eq": ["1", 5]}, {"eq": ["2", 0]}, {"eq": ["3", 1]}]})", false, {2}},
        {R"({"any": [{"eq": ["3", 1]}, {"eq": ["1", 5]}, {"eq": ["4", 1]}]})", true, {3}},
        {R"({"eq": ["1", 0], "type": 3, "prerequisite_id": 1, "operand": 2})", true, {}},
        {R"({"type": 101, "prerequisites": [{"lt": ["1", 6]}]})", true, {}},
        {R"({"type": 100})", true, {}},
        {R"({"any": []})", false, {}},
        {R"({"eq": ["1", "5"]})", false, {}},
        {R"({"eq": [1, 5]})", false, {}},
    };
    // An absent id counts as 0, as the rules on 9 show. The value of 2 would become 0 if it were
    // cut to 32 bits, and `eq 0` would then be met. If a rule has both forms, the long one
    // decides: type 3 asks for at least 2, which 5 meets, while the short `eq 0` would fail.
    const Dictionary<int32_t, int64_t> values{{1, 5}, {2, int64_t{1} << 32}};
    for (const auto& each : cases) {
        const PrerequisiteEvalResult result = Rule(each.json)->Eval(values);
        std::vector<int> unmetIds;
        for (const Ref<BasicPrerequisite>& leaf : result.unmetBasicPrerequisites)
            unmetIds.push_back(leaf->prerequisiteId.value());
        EXPECT_EQ(result.met, each.met) << each.json;
        EXPECT_EQ(unmetIds, each.unmetIds) << each.json;
    }
}

// Equality is case-sensitive, but `gt` compares numbers: "10" is greater than "9", though it sorts
// before it as text. An absent id reads as an empty text. A rule on "1" has a numeric id, which a
// dictionary of texts cannot answer, so even `ne` is unmet.
TEST(PrerequisiteRules, CompareByTextIds) {
    const std::pair<const char*, bool> cases[] = {
        {R"({"eq": ["locale", "en_GB"]})", true}, {R"({"eq": ["locale", "EN_gb"]})", false},
        {R"({"sw": ["locale", "en"]})", true},    {R"({"nsw": ["locale", "en"]})", false},
        {R"({"gt": ["build", "9"]})", true},      {R"({"lt": ["locale", "9"]})", false},
        {R"({"eq": ["missing", ""]})", true},     {R"({"eq": ["missing", 0]})", false},
        {R"({"ne": ["locale", 0]})", true},       {R"({"nsw": ["locale", 0]})", false},
        {R"({"ne": ["1", "en"]})", false},        {R"({"il": ["build", "10"]})", false},
    };
    const Dictionary<std::string, std::string> texts{{"locale", "en_GB"}, {"build", "10"}};
    for (const auto& [json, met] : cases)
        EXPECT_EQ(Rule(json)->Eval(texts).met, met) << json;

    const Dictionary<std::string, int64_t> counts{{"wins", 3}};
    EXPECT_TRUE(Rule(R"({"ge": ["wins", 3]})")->Eval(counts).met);
    EXPECT_FALSE(Rule(R"({"ge": ["losses", 1]})")->Eval(counts).met);
}

TEST(PrerequisiteRules, CollectIdsOfEachKind) {
    const auto rule = Rule(R"({"all": [{"eq": ["4", 1]}, {"any": [{"eq": ["wins", 1]}, {"eq": ["2", 1]}]}]})");
    HashSet<int32_t> ids;
    HashSet<std::string> idStrings;
    // The type of the set selects the kind of id: numeric ids go into one and text ids into the
    // other, from nested groups too.
    rule->Parse(ids);
    rule->Parse(idStrings);
    EXPECT_THAT(ids, ElementsAre(4, 2));
    EXPECT_THAT(idStrings, ElementsAre("wins"));
}

// Leaves with the same operator are ordered by id and then by operand, so 7 with operand 1 follows
// 5 with operand 7. A group is ranked by the greatest id anywhere inside it and the largest
// operand of that id: the first "all" yields 5 and 2, since the 10 belongs to the smaller id 4,
// and the second yields 5 and 3.
TEST(PrerequisiteRules, OrderByOperatorThenGreatestIdThenItsOperand) {
    const auto rising = FromJson<std::vector<Ref<BasePrerequisite>>>(R"([
        {"ge": ["wins", 9]}, {"ge": ["5", 3]}, {"ge": ["5", 7]}, {"ge": ["7", 1]}, {"ne": ["1", 1]},
        {"all": [{"eq": ["5", 2]}, {"eq": ["4", 10]}]}, {"all": [{"eq": ["5", 1]}, {"any": [{"eq": ["5", 3]}]}]}])");
    for (size_t i = 1; i < rising.size(); ++i) {
        EXPECT_LT(rising[i - 1]->CompareTo(*rising[i]), 0) << i;
        EXPECT_GT(rising[i]->CompareTo(*rising[i - 1]), 0) << i;
    }
    // Neither the text id nor its operand takes part in the order, so a result of 0 does not mean
    // that two rules are the same.
    EXPECT_EQ(rising[0]->CompareTo(*Rule(R"({"ge": ["losses", 1]})")), 0);
}

TEST(PrerequisiteJson, WritesTheLongFormWhichReadsBackUnchanged) {
    const std::string groups = R"({"levels": {"any": [{"ge": ["12", 5]}]}, "meta": {"eq": ["locale", ""]}})";
    const Value longForm = Json::Parse(R"({"prerequisites": {
        "levels": {"type": 101, "prerequisites": [
            {"type": 3, "prerequisite_id": 12, "operand": 5, "prerequisite_id_string": "", "operand_string": null}]},
        "meta": {"type": 1, "prerequisite_id": null, "operand": null, "prerequisite_id_string": "locale",
                 "operand_string": ""}}})");
    // Reads the groups bare, wrapped in "prerequisites", and in the form that was written. The
    // texts are compared, so the order of the members matters as well.
    for (const std::string& json : {groups, R"({"prerequisites": )" + groups + "}", Json::Write(longForm)})
        EXPECT_EQ(ToJson(FromJson<Ref<PrerequisiteSet>>(json)), Json::Write(longForm)) << json;
    EXPECT_EQ(ToJson(FromJson<Ref<PrerequisiteSet>>("null")), "null");
}

// The message starts with the path to the faulty rule, including the index in a group, as in
// "g.all.0". The operand 2147483648 is one more than a signed 32-bit integer can hold.
TEST(PrerequisiteJson, ARuleThatCannotBeReadNamesItsPlace) {
    const std::pair<const char*, const char*> cases[] = {
        {R"({"g": {"mod": ["1", 2]}})", "g: PrerequisiteType not recognized in conversion!"},
        {R"({"g": {"all": [{"xor": ["1", 2]}]}})", "g.all.0: PrerequisiteType not recognized"},
        {R"({"g": {"type": 7}})", "g: PrerequisiteType not recognized"},
        {R"({"g": {}})", "g: PrerequisiteType not recognized"},
        {R"({"g": {"eq": ["1"]}})", "g.eq: expected a list of an id and an operand"},
        {R"({"g": {"eq": ["1", 2147483648]}})", "g.eq: the number is out of range"},
        {R"({"g": 5})", "g: expected"},
        {R"({"g": null})", "g: a rule cannot be null"},
        {R"({"g": {"any": [null]}})", "g: a rule cannot be null"},
        {R"({"prerequisites": []})", "prerequisites: expected a dictionary"},
    };
    for (const auto& [json, message] : cases) {
        EXPECT_THAT([&] { FromJson<Ref<PrerequisiteSet>>(json); },
                    testing::ThrowsMessage<DataError>(testing::StartsWith(message)));
    }
}

} // namespace
} // namespace Nuvo
