/*
 * Keeps the player's split tests up to date from server answers and tells other code which
 * variation applies now. The answers pass through a hook into an observable dictionary, which the
 * prerequisite driver watches. Lookups check the dates again, because a stored test can end later.
 */
#include "game/core/split_tests/experiment_store.h"

#include "game/core/split_tests/user_split_tests_prerequisites.h"
#include "game/core/stores/time_sync_store.h"
#include "observation/prerequisites/prerequisite_service.h"

#include <algorithm>

namespace Pellory {
namespace {

// A test without an end date never ends. At the exact end date, the test still counts as running.
bool HasEnded(const UserSplitTest& test, DateTime now) {
    return test.testEndDate && *test.testEndDate < now;
}

} // namespace

ExperimentStore::ExperimentStore() {
    // If answers change the tests, the store's transaction notifies the observers at most once a frame.
    storeTrx.Add(userSplitTests);
    AddResponseHook("user_split_tests", {this, &ExperimentStore::OnUserSplitTestsUpdate});
    // When the tests change, notifies the observers of prerequisites that depend on them.
    AddStoreObserver<ExperimentPrerequisiteDriver>(*this);
    // Uses the same group constant as the driver, so that the driver's notifications concern the
    // prerequisites that this factory evaluates.
    PrerequisiteService::RegisterPrerequisiteGroupFactory(UserSplitTestsPrerequisiteGroupFactory::group,
                                                          New<UserSplitTestsPrerequisiteGroupFactory>());
}

// Merges the answer into the stored tests: a name that is missing from it keeps its record, while
// a null or ended test is removed.
void ExperimentStore::OnUserSplitTestsUpdate(const Dictionary<std::string, Ref<UserSplitTest>>& newUserSplitTests) {
    const DateTime now = TimeSyncStore::Instance().CurrentServerTime();
    for (const auto& [name, test] : newUserSplitTests) {
        if (test && !HasEnded(*test, now))
            userSplitTests.Put(name, test);
        else
            userSplitTests.Remove(name);
    }
}

int UserSplitTestExtension::GetEffectiveVariation(const UserSplitTest& userSplitTest) {
    const DateTime now = TimeSyncStore::Instance().CurrentServerTime();
    const bool isRunning = userSplitTest.testStartDate <= now && !HasEnded(userSplitTest, now);
    return isRunning ? userSplitTest.variation : UserSplitTest::VARIATION_CONTROL;
}

int ExperimentStoreUtils::GetSplitTestVariation(std::string_view testName) {
    const Ref<UserSplitTest> test = ExperimentStore::Instance().userSplitTests.Get(testName);
    return test ? UserSplitTestExtension::GetEffectiveVariation(*test) : UserSplitTest::VARIATION_CONTROL;
}

// Relies on the dictionary holding no null records, which the update hook ensures by removing such
// names.
bool ExperimentStoreUtils::InAnySplitTestTreatmentGroup() {
    return std::ranges::any_of(ExperimentStore::Instance().userSplitTests.Values(), [](const Ref<UserSplitTest>& test) {
        return UserSplitTestExtension::GetEffectiveVariation(*test) != UserSplitTest::VARIATION_CONTROL;
    });
}

} // namespace Pellory
