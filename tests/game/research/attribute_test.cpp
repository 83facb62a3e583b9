/*
 * Checks how attribute values from several sources are merged, observed and combined with a base
 * value by the rules of a group. Tests set the rules through the tables, write values for a source
 * into the store and then query the group. A value of 10000 stands for 100 percent wherever a rule
 * multiplies or divides. Writing to a source replaces what that source had before, so a test can
 * take values away by writing fewer of them.
 */
#include "game/common/attributes/attribute_context_utils.h"
#include "game/common/attributes/attribute_service.h"
#include "game/common/attributes/attribute_store.h"
#include "observation/prerequisites/basic_prerequisite_extension.h"
#include "observation/prerequisites/prerequisite_service.h"
#include "observation/prerequisites/prerequisite_set.h"
#include "runtime/fields.h"
#include "tests/game/harness/game_fixture.h"

namespace Pellory {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

// The tests need two sources, because values of the same attribute add up across sources but
// replace each other within one.
constexpr AttributeSourceKey buildings = PermanentAttributeSourceId::SOURCE_ID_BUILDING;
constexpr AttributeSourceKey hero(AttributeSourceType::SOURCE_TYPE_HERO, 7);

class AttributeTest : public GameTest {
protected:
    /// Sets the rules by which "stat" is computed from the attributes a to d. A rule is active unless it says
    /// otherwise.
    void SetRules(std::string_view json) {
        // The table wants a list of rules for each attribute, while the tests give one flat list.
        // The rules are therefore sorted by attribute name here.
        const DictionaryRef rulesByAttribute;
        for (const Value& rule : Json::Parse(json).AsList()) {
            rule.AsDictionary().Set("name", "stat");
            // Adds "active" only if the rule doesn't have it, so a rule that says false stays
            // inactive.
            rule.AsDictionary().Entries().TryAdd("active", true);
            // A reference to the slot in the dictionary, which is null the first time. It becomes
            // a list then, and later rules for the same attribute are added to that list instead
            // of replacing it.
            Value& rules = rulesByAttribute[rule.Get("attribute_name").AsText()];
            if (rules.IsNull())
                rules = ListRef();
            rules.AsList().Add(rule);
        }
        // Only d has a context of its own. A rule for d without a context takes over this one.
        ReceiveTables(R"({"attributes": {"a": {"name": "a"}, "b": {"name": "b"}, "c": {"name": "c"},
                                         "d": {"name": "d", "context": {"biome_id": 3}}},
                          "attribute_group_sets": {"stat": )" +
                      ToJson(rulesByAttribute) + "}}");
    }

    static void Write(const AttributeValues& values, AttributeSourceKey source = buildings) {
        AttributeStore::Instance().WriteAttributesToStore(values, source);
    }
};

// Status adds up to 5 + 3 = 8, while the unlock keeps the greater of 5 and 3. The unlock of -1
// becomes 0, because a missing value counts as 0 and is greater. The unknown attribute is logged
// and left out, and the rest is still merged.
TEST_F(AttributeTest, MergingAddsUpButAnUnlockKeepsTheGreatest) {
    AttributeValues merged;
    AttributeStore::Instance().MergeAttributes({{"status", 5}, {"pve_level_unlock", 5}, {"rally_unlock", -1}}, merged);
    AttributeStore::Instance().MergeAttributes({{"mystery", 1}, {"status", 3}, {"pve_level_unlock", 3}}, merged);
    EXPECT_EQ(merged, (AttributeValues{{"status", 8}, {"pve_level_unlock", 5}, {"rally_unlock", 0}}));
    EXPECT_THAT(log.TakeErrors(), ElementsAre(HasSubstr("Attribute mystery cannot be found in tech tree.")));
}

TEST_F(AttributeTest, ObserversHearOfTheirOwnGroupAlsoWhenASourceLosesIt) {
    Spy time;
    const auto observer = time.Observer<const std::string&>();
    AttributeService::Observe("research_time", observer);
    Write({{"status", 1}});
    EXPECT_EQ(time.TakeCount(), 0);
    Write({{"research_speed", 2500}});
    EXPECT_EQ(time.TakeCount(), 1);
    // A speed of 2500 is 25 percent, and time is divided by it: 1000 / 1.25 = 800.
    EXPECT_EQ(AttributeService::Query("research_time", 1000), 800);

    // The source loses its speed without any new value for it. The observer must hear of that too,
    // or it would go on showing the shorter time.
    Write({});
    EXPECT_EQ(time.TakeCount(), 1);
    EXPECT_EQ(AttributeService::Query("research_time", 1000), 1000);

    AttributeService::RemoveObservation("research_time", observer);
    Write({{"research_speed", 1}});
    EXPECT_EQ(time.TakeCount(), 0);
    // The same observer can be added again after its removal, and is then told once for each
    // change.
    AttributeService::Observe("research_time", observer);
    Write({{"research_speed", 2}});
    EXPECT_EQ(time.TakeCount(), 1);
}

// In the first case a gives 20 + 30 = 50, so group 0 starts from 150. The bonuses b (1500) and c
// (2000) are in different multiplication groups, so they multiply each other: 150 * 1.15 * 1.2 =
// 207. The 5 of d is in another summation group and is added unmultiplied, which makes 212. The
// empty context of that rule replaces the context of d, so it applies everywhere.
TEST_F(AttributeTest, RulesCombineValuesWithTheBase) {
    // In the second case both values of a share a multiplication group and add up to 10000, so
    // they divide by 2, and b divides by 1.25: 3600 / 2 / 1.25 = 1440. In the last case the only
    // value has no rule, so even a negative base comes back unchanged.
    const struct {
        const char* rules;
        AttributeValues first, second;
        float base, expected;
    } cases[] = {
        {R"([{"attribute_name": "a", "math_type": 0, "summation_group": 0},
             {"attribute_name": "b", "math_type": 1, "summation_group": 0, "multiplication_group": 0},
             {"attribute_name": "c", "math_type": 1, "summation_group": 0, "multiplication_group": 1},
             {"attribute_name": "d", "math_type": 0, "summation_group": 2, "context": {}}])",
         {{"a", 20}, {"b", 1000}, {"c", 2000}},
         {{"a", 30}, {"b", 500}, {"d", 5}},
         100,
         212},
        {R"([{"attribute_name": "a", "math_type": 2, "multiplication_group": 0},
             {"attribute_name": "b", "math_type": 2, "multiplication_group": 1}])",
         {{"a", 5000}, {"b", 2500}},
         {{"a", 5000}},
         3600,
         1440},
        // A bonus only multiplies the values of its own summation group. The base value is in group 0, so this bonus in
        // group 1 changes nothing.
        {R"([{"attribute_name": "a", "math_type": 1, "summation_group": 1, "multiplication_group": 2000000000}])",
         {{"a", 1000}},
         {},
         50,
         50},
        // The attribute counts twice, because two active rules add it.
        {R"([{"attribute_name": "a"}, {"attribute_name": "a"}, {"attribute_name": "a", "active": false}])",
         {{"a", 2}},
         {},
         1,
         5},
        {R"([{"attribute_name": "a"}])", {{"b", 2}}, {}, -7, -7},
    };
    for (const auto& each : cases) {
        SetRules(each.rules);
        Write(each.first);
        // Written even when it is empty, because this clears what the case before left in the
        // hero's source.
        Write(each.second, hero);
        EXPECT_FLOAT_EQ(AttributeService::Query("stat", each.base), each.expected) << each.rules;
    }
    // A group without rules returns the base as it is.
    EXPECT_EQ(AttributeService::Query("no_such_group", 9), 9);
}

// The attribute that comes first decides what kind of group it is. One of the other kind is logged
// by name.
TEST_F(AttributeTest, BoostsDoNotMixWithAdditions) {
    SetRules(R"([{"attribute_name": "a", "math_type": 0}, {"attribute_name": "b", "math_type": 2},
                 {"attribute_name": "c", "math_type": 0}])");
    Write({{"a", 5}, {"b", 10000}});
    // 100 + 5, without the boost. Had b counted as well, the result would be smaller.
    EXPECT_EQ(AttributeService::Query("stat", 100), 105);
    EXPECT_THAT(log.TakeErrors(), ElementsAre(HasSubstr("cannot be combined! b")));
    Write({{"b", 10000}, {"c", 5}});
    // Here b comes first and c is the one refused. The result is neither 105 nor the half that a
    // boost of 10000 alone would give.
    EXPECT_EQ(AttributeService::Query("stat", 100), 100);
    EXPECT_THAT(log.TakeErrors(), ElementsAre(HasSubstr("cannot be combined! c")));
}

TEST_F(AttributeTest, ARuleCountsOnlyInItsOwnContextOrElseItsAttributes) {
    SetRules(R"([{"attribute_name": "d"}, {"attribute_name": "d", "context": {"reward_type": "item"}},
                 {"attribute_name": "a", "context": {"split_test:pace": 2}}])");
    Write({{"d", 1}, {"a", 10}});
    EXPECT_EQ(AttributeService::Query("stat"), 0);
    // The context must match in type as well as in value. Neither the text "3" nor the fraction
    // 3.0 equals the whole number 3 in the table.
    EXPECT_EQ(AttributeService::Query("stat", 0, {{"biome_id", "3"}}), 0);
    EXPECT_EQ(AttributeService::Query("stat", 0, {{"biome_id", 3.0}}), 0);

    // The additional key does no harm: a context must contain what the rule asks for, but may
    // contain more.
    const DictionaryRef context{{"biome_id", 3}, {"other", 1}};
    EXPECT_EQ(AttributeService::Query("stat", 0, context), 1);
    // Changes the given dictionary itself, so the queries below see the new entry. The second rule
    // for d now applies besides the first, and 1 + 1 = 2.
    AttributeContextUtils::AddRewardTypeContext(RewardType::ITEM, context);
    EXPECT_EQ(AttributeService::Query("stat", 0, context), 2);
    EXPECT_TRUE(AttributeService::ContextMatchAttribute("stat", "d", context));
    EXPECT_FALSE(AttributeService::ContextMatchAttribute("stat", "a", context));

    // The split test counts without being named in the query. Variation 2 is what the rule for a
    // asks for.
    Receive(R"({"user_split_tests": {"pace": {"name": "pace", "variation": 2}}})");
    EXPECT_EQ(AttributeService::Query("stat"), 10);
    Receive(R"({"user_split_tests": {"pace": null}})");
    EXPECT_EQ(AttributeService::Query("stat"), 0);
}

TEST_F(AttributeTest, InjectedSourcesComeOnTopAndPassEveryFilter) {
    Write({{"status", 1}});
    Write({{"status", 10}}, hero);
    const AttributeSources injected{{hero, {{"status", 100}}}};
    // 1 + 10 + 100 = 111. On the next line the filter removes the hero's own 10 but not the
    // injected 100, although it has the same source, so 101 remains.
    EXPECT_EQ(AttributeService::Query("status", 0, {}, {}, injected), 111);
    EXPECT_EQ(AttributeService::Query("status", 0, {}, &AttributeSourceUtils::IsGlobalSource, injected), 101);
    // The base of 5 is in both results and cancels out.
    EXPECT_EQ(AttributeService::QueryDifferenceFromInjection("status", 5, injected), 100);
    EXPECT_EQ(AttributeService::GetAttributesForDisplay("status"), (AttributeValues{{"status", 11}}));
    // Injected minus owned, for each source: 0 - 1 = -1 for the buildings and 100 - 10 = 90 for
    // the hero. A source that is missing on one side counts as 0.
    EXPECT_EQ(AttributeService::UserAttributeDifference(AttributeStore::Instance().UserAttributes(), injected),
              (AttributeSources{{buildings, {{"status", -1}}}, {hero, {{"status", 90}}}}));
}

TEST_F(AttributeTest, APrerequisiteTestsTheWholeUnitsOfAGroup) {
    const auto set =
        FromJson<Ref<PrerequisiteSet>>(R"({"user_attribute_groups": {"ge": ["concurrent_march_slots", 3]}})");
    Spy spy;
    PrerequisiteService::ObserveWithPrerequisiteSet(*set, spy.Observer());
    // 2.9 is cut down to 2 and not rounded to 3, so the prerequisite stays unmet. The observer is
    // told nevertheless, because the value has changed.
    Write({{"concurrent_march_slots", 2.9f}});
    EXPECT_EQ(spy.TakeCount(), 1);

    const char* group = "user_attribute_groups";
    const Ref<BasicPrerequisite> leaf = set->Eval().unmetBasicPrerequisites.At(group).at(0);
    EXPECT_EQ(BasicPrerequisiteExtension::GetPrerequisiteName(*leaf, group), "3 Extra Razezes You Can Send Out");
    EXPECT_EQ(BasicPrerequisiteExtension::GetPrerequisiteValue(*leaf, group), 2);
    EXPECT_EQ(BasicPrerequisiteExtension::GetPrerequisiteAssetName(*leaf, group), "Attributes/March");
    EXPECT_TRUE(BasicPrerequisiteExtension::GetPrerequisiteNotMetActionParams(*leaf, group)) << "a perk grants it, too";

    Write({{"concurrent_march_slots", 3}});
    EXPECT_TRUE(set->AreMet());
}

} // namespace
} // namespace Pellory
