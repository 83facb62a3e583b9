/*
 * Runs the store of tables against real files: the cache that it writes itself and the copy
 * shipped among the game's assets. Helpers produce a valid cache or shipped copy, which a test
 * then damages, outdates or clears before loading. The statuses reported during a load show which
 * source was tried and how far it got. One test runs its own program a second time, so that the
 * cache is read by a process that has nothing in memory.
 */
#include "engine/assets/catalogue.h"
#include "game/core/records/pellory_config.h"
#include "game/core/tables/tech_tree_field.h"
#include "game/core/tables/tech_tree_store.h"
#include "game/core/tables/tech_tree_table.h"
#include "game/home/records/lobby.h"
#include "net/remote_client_configuration.h"
#include "runtime/files.h"
#include "tests/foundation/scoped_language.h"
#include "tests/game/core/sample_world.h"
#include "tests/game/harness/game_fixture.h"

#include <cstdlib>
#include <fstream>

namespace Pellory {
namespace {

namespace fs = std::filesystem;
using enum DeserializationStatus;
using Statuses = std::vector<DeserializationStatus>;
using testing::HasSubstr;

class TechTreeCacheTest : public GameTest {
protected:
    void SetUp() override { StartApplication(); }

    static TechTreeStore& Store() { return TechTreeStore::Instance(); }
    static fs::path Cached(const char* file) { return TechTreeStore::PatchedTechTreePath() / file; }

    // Waits until the write is complete, so that a test can damage or read the files right away.
    void WriteCache() {
        LoadSampleTables();
        Await(Store().SerializeAsync());
    }

    /// Adds tables to the files that are shipped with the game: those of the sample world, as version 7.
    void ShipCopy() {
        // The version 7 tells these tables apart from those of a cache when a test asks where the
        // loaded tables came from.
        const Ref<TechTree> tables = LoadSampleWorld();
        tables->version = 7;
        fs::create_directories(Shipped("version").parent_path());
        // There is one file per field, named after it, and the field itself writes its content.
        // Calling this again replaces files that a test has damaged or removed.
        for (const TechTreeField& field : TechTreeField::All())
            std::ofstream(Shipped(field.name)) << field.write(*tables);
        Catalogue::AddFolder(shipped.Path());
        configuration->useBundledTechtree = true;
    }
    fs::path Shipped(const std::string& field) { return shipped.Path() / "data/tech_tree/branch" / (field + ".json"); }

    // The callback writes to a local list, so the load has to be finished before this returns. The
    // statuses keep the order in which they were reported.
    Statuses Load() {
        Statuses statuses;
        Await(Store().Deserialize([&](DeserializationStatus status) { statuses.push_back(status); }));
        return statuses;
    }

    TempFolder shipped;
};

TEST_F(TechTreeCacheTest, TablesArriveMergeAndLoadInANewProcess) {
    constexpr const char* variable = "PELLORY_TEST_DATA_FOLDER";
    // The variable is set only in the child process, which takes this branch. It holds the data
    // folder of the parent.
    if (const char* parentsFolder = std::getenv(variable)) {
        // The child works on a copy in its own data folder, and files that its start has already
        // put there are overwritten.
        fs::copy(parentsFolder, DeviceStorage::DataFolder(),
                 fs::copy_options::recursive | fs::copy_options::overwrite_existing);
        ASSERT_EQ(Load(), (Statuses{deserializingPatchedData, deserializingPatchedDataSuccess}));
        const AccessibleTechTree& tables = TechTreeStore::Tables();
        // Lobby 1 came with version 5 and lobby 99 with version 6, so finding both shows that the
        // cache holds the merged tables and not just the last update.
        EXPECT_EQ(tables.Version(), 6);
        EXPECT_EQ(tables.TechTreeLanguage(), "en");
        EXPECT_EQ(tables.lobbies[1]->name, "Corner Café");
        EXPECT_EQ(tables.lobbies[99]->name, "Roof Garden");
        EXPECT_EQ(tables.requirements.Count(), LoadSampleWorld()->requirements->Count());
        // Without this return the child would go on to start a child of its own.
        return;
    }

    const DictionaryRef world{{"version", 5}, {"tech_tree_language", "en"}};
    for (const TechTreeTable& table : TechTreeTable::All())
        world.Set(table.Key(), Json::Parse(ReadFile(SampleWorldFile(table))));
    Receive({{"tech_tree", world}});
    // The first update has to be merged and written before the second is sent, so that version 6
    // is merged into tables that are already in use.
    Await(Store().OnTechTreeUpdateCompleteAsync());
    Receive(R"({"tech_tree": {"version": 6, "tech_tree_language": "en", "lobbies": {"99": {"name": "Roof Garden"}}}})");
    Await(Store().OnTechTreeUpdateCompleteAsync());

    const testing::TestInfo& test = *testing::UnitTest::GetInstance()->current_test_info();
    // The filter picks this same test in the new process. The link in /proc leads to the running
    // program, which ties the test to Linux.
    const std::string command =
        Format("{0}='{1}' '{2}' --gtest_brief=1 --gtest_filter={3}.{4}", variable, DeviceStorage::DataFolder().string(),
               fs::read_symlink("/proc/self/exe").string(), test.test_suite_name(), test.name());
    // The status is 0 only if the child ran and its expectations held.
    EXPECT_EQ(std::system(command.c_str()), 0);
}

TEST_F(TechTreeCacheTest, ADamagedCacheIsDeletedAndNeverUsed) {
    // The replacement has as many letters as the original, so the file keeps its size and only its
    // content differs.
    const auto garble = [] {
        WriteFileAtomically(Cached("lobbies.bytes"), ReplaceAll(ReadFile(Cached("lobbies.bytes")), "Corner", "Cornex"));
    };
    for (const std::function<void()>& damage : std::vector<std::function<void()>>{
             [] { fs::remove(Cached("items.bytes")); },
             [] { fs::resize_file(Cached("items.bytes"), 100); },
             [] { fs::remove(Cached("checksums.json")); },
             garble,
         }) {
        // The failed load of the previous round deleted the cache, so each round needs a new one.
        WriteCache();
        damage();
        // No copy is shipped in this test, so the load ends in failure after the cache is refused.
        EXPECT_EQ(Load(), (Statuses{deserializingPatchedData, deserializingPatchedDataError, deserializingFailed}));
        EXPECT_FALSE(Store().techTree);
        EXPECT_FALSE(fs::exists(TechTreeStore::PatchedTechTreePath()));
        EXPECT_THAT(log.TakeErrors().back(), HasSubstr("deleting it"));
    }
}

TEST_F(TechTreeCacheTest, AWriteOutlastsARestartAndAClearRemovesIt) {
    LoadSampleTables();
    // The write is deliberately not awaited here: the application stops and starts again while the
    // task may still be under way.
    const Ref<Task> write = Store().SerializeAsync();
    StopApplication();
    StartApplication();
    Await(write);
    EXPECT_EQ(Load().back(), deserializingPatchedDataSuccess);

    Await(Store().ClearLocalTechTreeData());
    EXPECT_FALSE(Store().techTree);
    // With the cache gone, the status for reading patched data does not appear at all, unlike with
    // a damaged cache.
    EXPECT_EQ(Load(), Statuses{deserializingFailed});
}

TEST_F(TechTreeCacheTest, ACacheOfAnotherBuildGivesWayToTheShippedCopy) {
    WriteCache();
    // The order matters. The cache is written before the number goes up and the shipped copy after
    // it, so only the cache belongs to another data model.
    ++PelloryConfig::Instance().techTreeDataModelVersion;
    ShipCopy();
    EXPECT_EQ(Load(), (Statuses{deserializingPatchedData, loadingBundledData, deserializingLoadedData,
                                deserializingLoadedDataSuccess}));
    EXPECT_THAT(log.TakeErrors(), testing::Contains(HasSubstr("Data Model Out Of Date")));
    EXPECT_EQ(TechTreeStore::Tables().Version(), 7);
    EXPECT_TRUE(fs::exists(Cached("version.bytes")));

    const ScopedLanguage french("fr", "Key,French [fr]\nYes,Oui\n");
    // Shipping is still switched on, yet in French the load fails without reporting that it turns
    // to the bundled data.
    EXPECT_EQ(Load(), (Statuses{deserializingPatchedData, deserializingFailed}));
    log.TakeErrors();
}

TEST_F(TechTreeCacheTest, AFaultyShippedCopyLeavesNoTables) {
    // Each kind of damage stops the load at a different point: a missing file while the copy is
    // loaded, a file cut to 100 bytes while it is parsed, and a foreign data model version after
    // that. The last status tells them apart.
    const std::vector<std::pair<std::function<void()>, DeserializationStatus>> cases{
        {[&] { fs::remove(Shipped("items")); }, loadingBundledDataError},
        {[&] { fs::resize_file(Shipped("items"), 100); }, deserializingLoadedDataError},
        {[&] { WriteFileAtomically(Shipped("dataModelVersion"), "-1"); }, deserializingFailed},
    };
    for (const auto& [damage, lastStatus] : cases) {
        // Writes the whole copy again, which undoes the damage of the previous case.
        ShipCopy();
        damage();
        EXPECT_EQ(Load().back(), lastStatus);
        EXPECT_FALSE(Store().techTree);
        EXPECT_FALSE(log.TakeErrors().empty());
    }
}

} // namespace
} // namespace Pellory
