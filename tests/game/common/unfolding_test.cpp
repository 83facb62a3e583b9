/*
 * Checks which level of a feature is open to the user. The tables give a level its prerequisites,
 * here a number of stars that StarFactory supplies, and the service answers from these rules or
 * from the levels in the store. Setting the stars alone tells nobody; Earn also notifies the
 * observers, which is when stored levels may change.
 */
#include "game/common/unfolding/unfolding_service.h"
#include "game/common/unfolding/unfolding_store.h"
#include "game/core/tables/tech_tree_store.h"
#include "observation/prerequisites/prerequisite_group_factory.h"
#include "observation/prerequisites/prerequisite_service.h"
#include "runtime/fields.h"
#include "tests/game/core/sample_world.h"
#include "tests/game/harness/game_fixture.h"

namespace Pellory {
namespace {

struct StarFactory : AbstractPrerequisiteGroupFactory {
    static inline int stars = 0;

    PrerequisiteEvalResult EvalPrerequisite(const BasePrerequisite& rule) const override {
        // The id in the rules is ignored, so ge 2 simply means two stars or more.
        return rule.EvalById([](int) { return stars; });
    }
};

class UnfoldingTest : public GameTest {
protected:
    void SetUp() override {
        GameTest::SetUp();
        PrerequisiteService::RegisterPrerequisiteGroupFactory("stars", New<StarFactory>());
        StarFactory::stars = 0;
        // SPA has its harder rule at level 1: 9 stars against 5 for level 2. With 5 stars level 2
        // is open all the same, so a level doesn't depend on the one below it.
        AdoptUnfoldings(R"([
            {"key": "POOL", "level": 1, "prerequisites": {"stars": {"ge": ["1", 2]}}},
            {"key": "SPA", "level": 1, "prerequisites": {"stars": {"ge": ["1", 9]}}},
            {"key": "SPA", "level": 2, "prerequisites": {"stars": {"ge": ["1", 5]}}},
            {"key": "LOBBY", "level": 1}])");
    }

    /// Replaces all tables by those of the sample world, with these unfoldings. `ReceiveTables` can't change
    /// unfoldings, because they are only grouped by feature when all tables are replaced.
    static void AdoptUnfoldings(std::string_view json) {
        const Ref<TechTree> tables = LoadSampleWorld();
        tables->version = TechTreeStore::Tables().Version() + 1;
        *tables->unfoldings = FromJson<std::vector<Ref<Unfolding>>>(json);
        TechTreeStore::Instance().techTree = New<AccessibleTechTree>(tables);
    }

    static void Earn(int stars) {
        // The number has to be set first, because the notification makes the observers evaluate
        // it.
        StarFactory::stars = stars;
        PrerequisiteService::NotifyPrerequisiteGroupObservers({"stars"});
    }
};

TEST_F(UnfoldingTest, TheLevelIsTheHighestWhoseOwnPrerequisitesAreMet) {
    StarFactory::stars = 5;
    EXPECT_TRUE(UnfoldingService::IsUnfolded("SPA", 2));
    EXPECT_FALSE(UnfoldingService::IsUnfolded("SPA", 3));
    EXPECT_TRUE(UnfoldingService::IsUnfolded("LOBBY"));
    EXPECT_TRUE(UnfoldingService::IsUnfolded("UNKNOWN"));
    // The last argument is the answer for a feature without unfoldings.
    EXPECT_FALSE(UnfoldingService::IsUnfolded("UNKNOWN", 1, true, false));
    EXPECT_TRUE(UnfoldingStore::Instance().userUnfoldings.IsEmpty());
}

TEST_F(UnfoldingTest, AnOverrideDecidesAlone) {
    ReceiveConfig(R"({"unfolding_overrides": {"LOBBY": 0, "UNKNOWN": 1}})");
    EXPECT_FALSE(UnfoldingService::IsUnfolded("LOBBY"));
    // The third argument turns overrides off, and LOBBY, which has no prerequisites, is open
    // again.
    EXPECT_TRUE(UnfoldingService::IsUnfolded("LOBBY", 1, false));
    EXPECT_TRUE(UnfoldingService::IsUnfolded("UNKNOWN", 1, true, false));
}

TEST_F(UnfoldingTest, StoredLevelsChangeOnlyWithTheirPrerequisitesAndInOneBatch) {
    ReceiveGameState("{}");
    Spy spy(UnfoldingStore::Instance().userUnfoldings);
    Earn(1);
    // Sets five stars without a notification. The next game state must not raise the stored
    // levels, so POOL stays shut though it needs only 2, until Earn(5) opens it together with SPA
    // in one change.
    StarFactory::stars = 5;
    ReceiveGameState("{}");
    EXPECT_FALSE(UnfoldingService::IsUnfolded("POOL"));
    EXPECT_EQ(spy.TakeCount(), 0);

    Earn(5);
    EXPECT_TRUE(UnfoldingService::IsUnfolded("POOL"));
    EXPECT_TRUE(UnfoldingService::IsUnfolded("SPA", 2));
    EXPECT_EQ(spy.TakeCount(), 1);
}

TEST_F(UnfoldingTest, IgnoresAChangeWhileThereAreNoTables) {
    Await(TechTreeStore::Instance().ClearLocalTechTreeData());
    EXPECT_NO_THROW(UnfoldingStore::Instance().OnAnyPrerequisiteUpdated("stars"));
}

TEST_F(UnfoldingTest, FollowsAFeatureThatNewTablesBring) {
    Earn(1);
    AdoptUnfoldings(R"([{"key": "GYM", "level": 1, "prerequisites": {"stars": {"ge": ["1", 3]}}}])");
    Earn(3);
    EXPECT_EQ(UnfoldingStore::Instance().userUnfoldings.Get("GYM"), 1);
}

} // namespace
} // namespace Pellory
