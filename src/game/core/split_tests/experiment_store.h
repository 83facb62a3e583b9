#pragma once

#include "app/stores/base_store.h"
#include "game/core/records/user_split_test.h"
#include "observation/observable_dictionary.h"

namespace Pellory {

/// The variations of split tests that the server has given the player.
class ExperimentStore : public BaseStore<ExperimentStore> {
public:
    ExperimentStore();

    /// By name. A test stays when its window closes.
    ObservableDictionary<std::string, Ref<UserSplitTest>> userSplitTests;

private:
    void OnUserSplitTestsUpdate(const Dictionary<std::string, Ref<UserSplitTest>>& newUserSplitTests);
};

class UserSplitTestExtension {
public:
    /// The control outside the test's window.
    static int GetEffectiveVariation(const UserSplitTest& userSplitTest);
};

class ExperimentStoreUtils {
public:
    /// The effective variation; the control for an unknown test.
    static int GetSplitTestVariation(std::string_view testName);
    static bool InAnySplitTestTreatmentGroup();
};

} // namespace Pellory
