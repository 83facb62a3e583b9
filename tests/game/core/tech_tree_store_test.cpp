/*
 * Covers the way of table updates from a server message into the tables in use. Delivered branches
 * wait in the store until OnTechTreeUpdateCompleteAsync merges them, tells the observers and, for
 * complete tables, writes the cache. The tests vary version, language, timing and content, and
 * then look at the tables, the notifications and the cache. A separate test merges pairs of JSON
 * texts table by table, without an application.
 */
#include "game/core/api/version_api.h"
#include "game/core/records/pellory_config.h"
#include "game/core/tables/tech_tree.h"
#include "game/core/tables/tech_tree_store.h"
#include "game/core/tables/tech_tree_table.h"
#include "game/story/model/tutorial/tech_tree_store_utility.h"
#include "runtime/codec.h"
#include "tests/foundation/scoped_language.h"
#include "tests/game/harness/game_fixture.h"

namespace Pellory {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

class TechTreeStoreTest : public GameTest {
protected:
    /// Each test begins with English tables of version 118, which contain nothing but lobby 1.
    void SetUp() override {
        StartWithoutFeatures();
        DeliverTables(118, R"("lobbies": {"1": {"name": "first"}})");
        ApplyUpdate();
        // Applying the first update has written a cache. It is removed so that IsCached speaks
        // only of what the test itself does.
        std::filesystem::remove_all(TechTreeStore::PatchedTechTreePath());
        // The spy is added after the setup update, so its count starts at zero for the test.
        Store().OnTechTreeUpdated.Add(updates.Observer<const Ref<AccessibleTechTree>&>());
    }

    /// Starts the application without the features' observers of the tables. These observers need all tables, but the
    /// tests only send a few.
    void StartWithoutFeatures() {
        StartApplication();
        Store().OnTechTreeUpdated.Clear();
    }

    static TechTreeStore& Store() { return TechTreeStore::Instance(); }
    static const AccessibleTechTree& Tables() { return TechTreeStore::Tables(); }
    static bool IsCached() { return std::filesystem::exists(TechTreeStore::PatchedTechTreePath()); }

    // Doubled braces come out of Format as single ones. The members are pasted into the object as
    // they are, so they must be valid JSON members without a trailing comma.
    void DeliverTables(int version, const std::string& members, const std::string& language = "en") {
        Deliver(Format(R"({{"tech_tree": {{"version": {0}, "tech_tree_language": "{1}", {2}}}}})", version, language,
                       members));
    }
    // Deliveries have no effect on the tables until this has run.
    void ApplyUpdate() { Await(Store().OnTechTreeUpdateCompleteAsync()); }

    Spy updates;
};

TEST_F(TechTreeStoreTest, BranchesWaitForTheCompletionAndCountAsTheOldestOfThem) {
    VersionAPI::GetTechTreeBranch({"lobbies", "tags"}, 118, {}, {});
    // The branch that was asked for answers with version 121 and is partial. Its lobby 2 is not
    // seen later, because the next delivery brings the same table again.
    ExpectCall("game/version/get_tech_tree_branch", {{"leaves", ListRef{"lobbies", "tags"}}, {"version", 118}})
        .Answer(R"({"tech_tree": {"version": 121, "is_partial": true, "lobbies": {"2": {}}}})");
    DeliverTables(120, R"("is_partial": false, "lobbies": {"3": {}}, "land_details": {"1": {}})");
    DeliverTables(122, R"("tags": {"new": {}})");
    // Three branches have arrived, but without a completion the tables still show only the lobby
    // from the setup.
    EXPECT_THAT(Tables().lobbies.Keys(), ElementsAre(1));

    // The view is fetched before the completion and read after it: an update in the same language
    // changes the tables beneath views that are already held.
    const Ref<AccessibleTechTree> view = Store().techTree;
    ApplyUpdate();
    EXPECT_THAT(view->lobbies.Keys(), ElementsAre(1, 3));
    EXPECT_EQ(view->tags.Count(), 1);
    // Land details are delivered as well but are not merged by an update.
    EXPECT_TRUE(view->landDetails.IsEmpty());
    // Of the versions 120, 121 and 122 the lowest counts, so that a later request does not skip
    // what the older branch may lack.
    EXPECT_EQ(view->Version(), 120);
    EXPECT_FALSE(view->IsPartial());
    // No cache is written here, although the tables do not count as partial.
    EXPECT_FALSE(IsCached());
    EXPECT_EQ(updates.TakeCount(), 1);
}

TEST_F(TechTreeStoreTest, AnUpdateIsMergedAdoptedOrDropped) {
    // One delivery and the lobbies expected after it. Steps build on each other, so their order
    // matters.
    struct Step {
        int version;
        const char* language;
        bool isPartial;
        bool alwaysApply;
        std::vector<int> lobbiesAfter;
    };
    int lobby = 1;
    // In the same language a newer version is merged, while an older or equal one is dropped
    // unless updates are always applied, as with 100 after 119. French tables replace the English
    // ones whatever their version. A partial update of an equal version is still merged, as the
    // second 50 shows, but 49 is dropped.
    for (const Step& step : std::vector<Step>{
             {117, "en", false, false, {1}},
             {118, "en", false, false, {1}},
             {119, "en", false, false, {1, 4}},
             {100, "en", false, true, {1, 4, 5}},
             {50, "fr", true, false, {6}},
             {50, "fr", true, false, {6, 7}},
             {49, "fr", true, false, {6, 7}},
         }) {
        // The increment inside the macro gives each step a lobby of its own, from 2 for the first
        // step to 8 for the last. A failure prints that number.
        SCOPED_TRACE(++lobby);
        std::filesystem::remove_all(TechTreeStore::PatchedTechTreePath());
        PelloryConfig::Instance().alwaysApplyTechTreeUpdates = step.alwaysApply;
        // The flag is sent as the number 0 or 1.
        DeliverTables(step.version,
                      Format(R"("is_partial": {0}, "lobbies": {{"{1}": {{}}}})", int{step.isPartial}, lobby),
                      step.language);
        ApplyUpdate();
        // The new lobby has the highest number so far, so it is the last one expected exactly when
        // the step takes effect.
        const bool isApplied = step.lobbiesAfter.back() == lobby;
        EXPECT_EQ(Tables().lobbies.Keys(), step.lobbiesAfter);
        EXPECT_EQ(updates.TakeCount(), isApplied);
        // Partial tables are used but not written to the cache, since they could not stand for the
        // whole after a restart.
        EXPECT_EQ(IsCached(), isApplied && !step.isPartial);
    }
}

TEST_F(TechTreeStoreTest, TablesThatArriveDuringAWriteAreKeptForTheNextCompletion) {
    DeliverTables(119, R"("lobbies": {"2": {}})");
    const Ref<Task> first = Store().OnTechTreeUpdateCompleteAsync();
    DeliverTables(120, R"("lobbies": {"3": {}})");
    const Ref<Task> second = Store().OnTechTreeUpdateCompleteAsync();
    DeliverTables(120, R"("tags": {"new": {}})");
    const Ref<Task> third = Store().OnTechTreeUpdateCompleteAsync();
    // The first task is still writing, yet its lobby 2 is already visible. Tables are merged first
    // and written afterwards, and lobby 3 has to wait.
    ASSERT_FALSE(first->IsDone());
    EXPECT_THAT(Tables().lobbies.Keys(), ElementsAre(1, 2));

    Await(second);
    Await(third);
    // Reading the cache back shows that the later tables reached the disk too, and not only
    // memory.
    Await(Store().Deserialize());
    EXPECT_THAT(Tables().lobbies.Keys(), ElementsAre(1, 2, 3));
    EXPECT_EQ(Tables().tags.Count(), 1);
    // Three completions and the reload bring two notifications in all.
    EXPECT_EQ(updates.TakeCount(), 2);

    DeliverTables(121, R"("lobbies": {"4": {}})");
    DeliverTables(121, R"("lobbies": {"5": {}})");
    ApplyUpdate();
    ApplyUpdate();
    EXPECT_EQ(updates.TakeCount(), 1) << "the first completion took both";
}

TEST_F(TechTreeStoreTest, TheVersionDoesNotPassATableThatFailedToRead) {
    // A number stands where the record of item 1 should be, so the items cannot be read while the
    // lobbies can.
    const std::string broken = R"("lobbies": {"2": {}}, "items": {"1": 7})";
    DeliverTables(119, broken);
    ApplyUpdate();
    EXPECT_THAT(log.TakeErrors(), ElementsAre(HasSubstr("tech_tree.items.1")));
    EXPECT_THAT(Tables().lobbies.Keys(), ElementsAre(1, 2));
    // The readable lobbies are merged, but the version stays at 118. At 119 the store would claim
    // to have items that it never received.
    EXPECT_EQ(Tables().Version(), 118);

    DeliverTables(119, broken);
    // A readable delivery of the same table makes up for the failed one, and the version may move
    // on to 119.
    DeliverTables(119, R"("items": {})");
    ApplyUpdate();
    EXPECT_EQ(Tables().Version(), 119);

    DeliverTables(120, broken, "fr");
    ApplyUpdate();
    // Tables in a new language have no earlier version to stay at, so the failure leaves 0 instead
    // of 118.
    EXPECT_EQ(Tables().Version(), 0);
    log.TakeErrors();
}

TEST_F(TechTreeStoreTest, AnUpdateWaitsALittleForItsLanguage) {
    // This delivery names no language. The completion cannot tell whether to merge or replace, so
    // it waits for one.
    Deliver(R"({"tech_tree": {"version": 119, "lobbies": {"2": {}}}})");
    const Ref<Task> givenUp = Store().OnTechTreeUpdateCompleteAsync();
    RunSeconds(2.4);
    EXPECT_FALSE(givenUp->IsDone());
    // The wait is over somewhere between 2.4 and 3.5 seconds. The task then ends with errors and
    // without touching the tables.
    RunSeconds(1.1);
    EXPECT_THAT(log.TakeErrors(), ElementsAre(HasSubstr("language set to null"), HasSubstr("Max delay exceeded")));
    EXPECT_EQ(updates.TakeCount(), 0);

    // Lobby 2 is not sent again. It stayed with the store when the first completion gave up, and
    // the language that arrives now lets the second one merge it.
    const Ref<Task> patient = Store().OnTechTreeUpdateCompleteAsync();
    Deliver(R"({"tech_tree": {"tech_tree_language": "en"}})");
    RunSeconds(0.1);
    Await(patient);
    EXPECT_THAT(Tables().lobbies.Keys(), ElementsAre(1, 2));
    EXPECT_EQ(log.TakeErrors().size(), 1u);
}

TEST_F(TechTreeStoreTest, ValidTutorialTracksFollowTheVersionAndARestart) {
    // Makes one track with one stage, keyed first by track and then by stage, with the same
    // numbers repeated inside the record.
    const auto stage = [](int track, int number, const char* more) {
        return Format(R"("{0}": {{"{1}": {{"tutorial_track": {0}, "tutorial_stage": {1}, {2}}}}})", track, number,
                      more);
    };
    const auto tutorials = [](const std::vector<std::string>& tracks) {
        return R"("tutorials": {)" + Join(tracks, ",") + "}";
    };
    EXPECT_TRUE(TechTreeStoreUtility::ValidTutorialTracks().IsEmpty());
    // Only track 1 qualifies. Track 2 is inactive, track 3 has no stage 1, and track 4 has a start
    // prerequisite of an unknown kind.
    DeliverTables(
        119, tutorials({stage(1, 1, R"("active": true)"), stage(2, 1, R"("active": false)"),
                        stage(3, 2, R"("active": true)"),
                        stage(4, 1, R"("active": true, "start_prerequisites": {"unheard_of": {"ge": ["1", 1]}})")}));
    ApplyUpdate();
    EXPECT_THAT(TechTreeStoreUtility::ValidTutorialTracks().ToVector(), ElementsAre(1));

    StopApplication();
    StartWithoutFeatures();
    // Version 119 is accepted a second time and track 1 is gone, so neither the tables in memory
    // nor the valid tracks outlast the restart.
    DeliverTables(119, tutorials({stage(5, 1, R"("active": true)")}));
    ApplyUpdate();
    EXPECT_THAT(TechTreeStoreUtility::ValidTutorialTracks().ToVector(), ElementsAre(5));
}

// The rule for a row that is null, empty or inactive differs from table to table, so the cases
// give the current rows, the update and the expected result for each.
TEST(TechTreeMergeTest, EachTableMergesByItsRule) {
    struct Case {
        const char* table;
        const char* current;
        const char* update;
        const char* merged;
    };
    // Buildings keep a null as a row, whereas attribute curves delete the row. An empty list
    // replaces reward proxies but deletes heal costs. Group sets are replaced row by row, while
    // ranks, interior mappings and strings merge further down. In hero tier skills an emptied row
    // disappears, but a new row is taken as it is. Levels marked inactive are deleted from curves.
    // Unfoldings match by key and level together, keep their place, and new ones go to the end.
    for (const auto& [name, current, update, merged] : std::vector<Case>{
             {"buildings", R"({"4": {}, "5": {}, "6": {}})", R"({"5": {"name": "b"}, "6": null})",
              R"({"4": {}, "5": {"name": "b"}, "6": null})"},
             {"buildings", R"({"4": {}})", "null", R"({"4": {}})"},
             {"rewardProxies", R"({"1": [{}]})", R"({"1": []})", R"({"1": []})"},
             {"heroHealCosts", R"({"a": [{}], "b": [{}], "d": [{}]})", R"({"a": [], "b": null, "c": [{}]})",
              R"({"d": [{}], "c": [{}]})"},
             {"attributeCurves", R"({"7": {}})", R"({"7": null, "8": {}})", R"({"8": {}})"},
             {"attributeGroupSets", R"({"a": {"x": []}})", R"({"a": {"y": []}})", R"({"a": {"y": []}})"},
             {"heroRanks", R"({"1": {"1": {}}, "2": {"1": {}, "3": {}}})", R"({"1": null, "2": {"2": {}, "3": null}})",
              R"({"1": {"1": {}}, "2": {"1": {}, "2": {}}})"},
             {"heroTierSkills", R"({"1": {"2": [{}]}})", R"({"1": {"2": []}, "8": {}, "9": {"1": []}})",
              R"({"9": {"1": []}})"},
             {"interiorMappingsV2", R"({"1": {"1": {"a": {}}}})", R"({"1": {"1": {"b": {}}}})",
              R"({"1": {"1": {"a": {}, "b": {}}}})"},
             {"heroLevelCurves", R"({"1": {"levels": {"1": {}, "2": {}}}, "2": null})",
              R"({"1": {"levels": {"2": {"active": false}, "3": {"active": true}}}, "2": {}})",
              R"({"1": {"levels": {"1": {}, "3": {"active": true}}}, "2": {}})"},
             {"unfoldings", R"([{"key": "x", "level": 2}, {"key": "x", "level": 1}])",
              R"([{"key": "x", "level": 2, "name": "new"}, null, {"key": "y"}])",
              R"([{"key": "x", "level": 2, "name": "new"}, {"key": "x", "level": 1}, {"key": "y"}])"},
             {"strings", R"({"generic": {"k": "old", "j": "w"}})", R"({"generic": {"k": "new"}})",
              R"({"generic": {"k": "new", "j": "w"}})"},
             {"landDetails", R"({"1": {}})", R"({"2": {}})", R"({"1": {}})"},
         }) {
        // The search is by Name, as in rewardProxies, and not by the key used in messages,
        // reward_proxies. The result is dereferenced at once, so a case must use a name that
        // exists.
        const TechTreeTable& table = *std::ranges::find(TechTreeTable::All(), name, &TechTreeTable::Name);
        // Reads into new tables each time, so the cases cannot influence each other.
        const auto read = [&](const char* json) {
            const Ref<TechTree> tables = New<TechTree>();
            ReadContext context(name);
            table.ReadJson(json, *tables, context);
            return tables;
        };
        const Ref<TechTree> tables = read(current);
        table.Merge(*tables, *read(update));
        // The expected text is read and written too, so default values and spacing cannot cause a
        // difference.
        EXPECT_EQ(table.WriteJson(*tables), table.WriteJson(*read(merged))) << name;
    }
}

TEST_F(TechTreeStoreTest, AsksForWholeTablesInAnotherLanguage) {
    EXPECT_EQ(TechTreeStore::VersionToUpdateFrom(), 118);
    const ScopedLanguage french("fr", "Key,French [fr]\n");
    // The tables in memory are English and cannot serve as a base for French ones, so the request
    // starts from 0.
    EXPECT_EQ(TechTreeStore::VersionToUpdateFrom(), 0);
}

} // namespace
} // namespace Pellory
