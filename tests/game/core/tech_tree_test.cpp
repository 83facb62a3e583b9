/*
 * Checks the tables and the views on them without a store or an application. Tests read JSON into
 * a table by its key, validate the tables, which fills in missing ones, and make the views from
 * them. They then look at what the views show for gaps, later changes and unknown data. Validation
 * has to come before the views, which refuse tables that have not been through it.
 */
#include "game/common/records/unfolding.h"
#include "game/core/records/pellory_config.h"
#include "game/core/tables/accessible_tech_tree.h"
#include "game/core/tables/tech_tree.h"
#include "game/core/tables/tech_tree_table.h"
#include "game/realm/records/world_pve.h"
#include "game/research/records/requirement.h"
#include "runtime/codec.h"

#include <gmock/gmock.h>

namespace Pellory {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::ThrowsMessage;

class TechTreeTest : public testing::Test {
protected:
    // Validation accepts only the data model version of the configuration, so new tables must be
    // given it first.
    TechTreeTest() { tables->dataModelVersion = PelloryConfig::Instance().techTreeDataModelVersion; }

    void Read(std::string_view key, std::string_view text) const {
        ReadContext context{std::string(key)};
        // The key must be that of a table, because the result of the search is used unchecked.
        std::ranges::find(TechTreeTable::All(), key, &TechTreeTable::Key)->ReadJson(text, *tables, context);
    }

    Ref<AccessibleTechTree> MakeViews() const {
        tables->Validate();
        return New<AccessibleTechTree>(tables);
    }

    const Ref<TechTree> tables = New<TechTree>();
};

TEST_F(TechTreeTest, ValidationRefusesAnotherLayoutAndOtherwiseFillsTheGaps) {
    const auto strings = tables->strings;
    ++tables->dataModelVersion;
    EXPECT_THAT([&] { tables->Validate(); }, ThrowsMessage<DataError>("Deserialized Data Model Out Of Date!"));
    // The version is checked before anything is filled in, so refused tables are left as they
    // were.
    EXPECT_FALSE(tables->items);
    EXPECT_THROW(New<AccessibleTechTree>(tables), InvalidOperationError);

    --tables->dataModelVersion;
    Read("hero", R"({"1": {}, "2": {}})");
    const std::string summary = MakeViews()->ToString();
    // Validation fills gaps only: a table that exists stays the same object.
    EXPECT_EQ(tables->strings, strings);
    // With N tables, all but the heroes are empty, so ": 0" occurs N - 1 times and splits the
    // summary into N pieces.
    EXPECT_EQ(Split(summary, ": 0").size(), TechTreeTable::All().size());
    EXPECT_THAT(summary, HasSubstr("\nheroTiers: 0\nheroes: 2\n"));
}

TEST_F(TechTreeTest, ViewsFollowTheirTablesAndReadGapsAsEmpty) {
    Read("requirement_categories", R"([{"type": 2, "category": 1}, {"type": 2, "category": 3}])");
    const Ref<AccessibleTechTree> views = MakeViews();
    EXPECT_FALSE(views->pves[4]);
    EXPECT_TRUE(views->heroTiers[1].IsEmpty());
    // The list has the indices 0 and 1. One below and one above read as null instead of failing.
    EXPECT_FALSE(views->requirementCategories[-1] || views->requirementCategories[2]);
    // The search is given a copy, so it finds the row by its content.
    EXPECT_EQ(views->requirementCategories.IndexOf(New<RequirementCategory>(*views->requirementCategories[1])), 1);
    EXPECT_EQ(views->heroes.TreeName(), "Razezes");

    // The row goes into the table after the views were made, and they show it because they read
    // through to the table.
    tables->pves->Set(4, New<WorldPve>());
    tables->strings->generic.Set("name_points", "Gems");
    EXPECT_TRUE(views->pves[4]);
    // Both records have default content, so it is the object itself that is compared here, unlike
    // in IndexOf above.
    EXPECT_FALSE(views->pves.Contains(4, New<WorldPve>()));
    EXPECT_EQ(views->strings.generic["name_points"], "Gems");
}

TEST_F(TechTreeTest, UnfoldingsAreGroupedByFeatureWhenTheViewIsMade) {
    Read("unfoldings", R"([{"key": "x", "level": 2}, {"key": "y"}, null, {"key": "x", "level": 1}])");
    const Ref<AccessibleTechTree> views = MakeViews();
    std::vector<Ref<Unfolding>>& rows = *tables->unfoldings;
    // Groups are formed once, when the view is made. The repeated row therefore does not turn up
    // under "x".
    rows.push_back(rows[0]);
    EXPECT_THAT(views->unfoldings.Keys(), ElementsAre("x", "y"));
    // The fourth row of the text is rows[2], since the null has been dropped. Within the group the
    // order of the text is kept, so level 2 comes before level 1.
    EXPECT_THAT(views->unfoldings["x"], ElementsAre(rows[0], rows[2]));
}

TEST_F(TechTreeTest, ReadsWhatALaterServerMaySend) {
    // The unknown member is passed over, and an enum value without a name keeps its number.
    Read("pves", R"({"1": {"mood": "sour", "conflict_type": 7}, "2": null})");
    Read("tags", " null");
    EXPECT_FALSE(tables->tags);
    const Ref<AccessibleTechTree> views = MakeViews();
    EXPECT_EQ(views->pves[1]->conflictType, static_cast<ConflictType>(7));
    EXPECT_TRUE(views->pves.Contains(2) && !views->pves[2]);
    EXPECT_THAT(views->pves.Keys(), ElementsAre(1)) << "a loop passes over a row that was removed";
    EXPECT_FALSE(views->pves.Contains(3));

    // The message gives the path down to the faulty member, which is what makes an error in a
    // large table findable.
    EXPECT_THAT([&] { Read("pves", R"({"3": {}, "4": {"pve_heroes": {"9": {"max_health": []}}}})"); },
                ThrowsMessage<DataError>("pves.4.pve_heroes.9.max_health: expected a number, found a list"));
    for (const char* text : {"[]", "7", "{} x", R"({"x": {}})"})
        EXPECT_THROW(Read("pves", text), DataError) << text;
    // Positions in lists count from zero, so the 5 is at 2.1. The null for row 1 is no error.
    EXPECT_THAT([&] { Read("reward_proxies", R"({"1": null, "2": [{}, 5]})"); },
                ThrowsMessage<DataError>(HasSubstr("reward_proxies.2.1: expected")));
    // Row 3 was readable but came in a text that failed, so it is absent: a failed read leaves the
    // earlier table untouched. Unlike the view, the table itself lists the null row 2.
    EXPECT_THAT(tables->pves->Keys(), ElementsAre(1, 2));
}

} // namespace
} // namespace Pellory
