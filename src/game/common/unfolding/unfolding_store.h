#pragma once

#include "app/stores/base_store.h"
#include "observation/observable_dictionary.h"

namespace Pellory {

struct GameState;

/// The level to which the player has unlocked each feature, calculated from the tables and the other stores. Use
/// `UnfoldingService` to query a level, and `userUnfoldings` to observe changes.
class UnfoldingStore : public BaseStore<UnfoldingStore> {
public:
    UnfoldingStore();

    /// Calculates the levels of the features that the store doesn't contain yet.
    void OnGameStateUpdate(const GameState& gameState);
    void OnAnyPrerequisiteUpdated(const std::string& prerequisiteGroupType);
    void UpdateUnfoldingSteps(const HashSet<std::string>& unfoldingSteps);
    void UpdateUnfoldingStep(const std::string& feature);
    void ResetUnfoldings() { userUnfoldings.Clear(); }

    void ClearSingletonInstance() override;

    ObservableDictionary<std::string, int> userUnfoldings;
};

} // namespace Pellory
