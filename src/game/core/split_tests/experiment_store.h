#pragma once

#include "app/stores/base_store.h"
#include "game/core/records/user_split_test.h"
#include "observation/observable_dictionary.h"

namespace Pellory {

/// The split tests in which the player takes part.
class ExperimentStore : public BaseStore<ExperimentStore> {
public:
    ExperimentStore();

    /// Maps the names of the tests to their records. A test that has ended can still be included.
    ObservableDictionary<std::string, Ref<UserSplitTest>> userSplitTests;

private:
    void OnUserSplitTestsUpdate(const Dictionary<std::string, Ref<UserSplitTest>>& newUserSplitTests);
};

class UserSplitTestExtension {
public:
    /// Returns the player's variation. Before the start date and after the end date of the test, this is the control
    /// variation.
    static int GetEffectiveVariation(const UserSplitTest& userSplitTest);
};

class ExperimentStoreUtils {
public:
    /// Returns the player's variation in the test with this name. If the test isn't running, or if the player doesn't
    /// take part in it, returns the control variation.
    static int GetSplitTestVariation(std::string_view testName);
    static bool InAnySplitTestTreatmentGroup();
};

} // namespace Pellory
