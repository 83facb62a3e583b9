#pragma once

#include "app/stores/base_store.h"
#include "observation/observable_dictionary.h"

namespace Pellory {

struct GameState;

/// The level to which the player has unfolded each feature. The levels follow from the tables and the other
/// stores; no answer of the server writes them. Ask `UnfoldingService`, and observe here.
class UnfoldingStore : public BaseStore<UnfoldingStore> {
public:
    UnfoldingStore();

    /// Adds the features that have no level yet.
    void OnGameStateUpdate(const GameState& gameState);
    void OnAnyPrerequisiteUpdated(const std::string& prerequisiteGroupType);
    void UpdateUnfoldingSteps(const HashSet<std::string>& unfoldingSteps);
    void UpdateUnfoldingStep(const std::string& unfoldingStep);
    void ResetUnfoldings() { userUnfoldings.Clear(); }

    void ClearSingletonInstance() override;

    ObservableDictionary<std::string, int> userUnfoldings;
};

} // namespace Pellory
