/*
 * Keeps the player's level for each feature in an observable dictionary. `OnGameStateUpdate` fills
 * in what is missing, and after that the global observer recalculates just the features that use
 * the changed prerequisite group. The observation starts in the constructor and ends in
 * `ClearSingletonInstance`.
 */
#include "game/common/unfolding/unfolding_store.h"

#include "game/common/unfolding/unfolding_service.h"
#include "game/core/tables/tech_tree_store.h"
#include "observation/prerequisites/prerequisite_service.h"

namespace Pellory {

UnfoldingStore::UnfoldingStore() {
    storeTrx.Add(userUnfoldings);
    PrerequisiteService::GlobalObserve({this, &UnfoldingStore::OnAnyPrerequisiteUpdated});
}

void UnfoldingStore::OnGameStateUpdate(const GameState&) {
    const TransactionScope transaction(userUnfoldings);
    for (const std::string& key : TechTreeStore::Tables().unfoldings.Keys()) {
        // Existing levels stay untouched, since the observer keeps them current. After
        // `ResetUnfoldings`, this loop calculates all of them again.
        if (!userUnfoldings.Contains(key))
            userUnfoldings.Put(key, UnfoldingService::DetermineUserUnfoldingLevel(key));
    }
}

void UnfoldingStore::OnAnyPrerequisiteUpdated(const std::string& prerequisiteGroupType) {
    // Skips the update while there are no tables. At the first start, they arrive after the answer to the login.
    const AccessibleTechTree* tables = TechTreeStore::TryTables();
    if (tables && !tables->unfoldings.IsEmpty())
        UpdateUnfoldingSteps(UnfoldingService::GetUnfoldingStepsByPrerequisiteGroupType(prerequisiteGroupType));
}

void UnfoldingStore::UpdateUnfoldingSteps(const HashSet<std::string>& unfoldingSteps) {
    const TransactionScope transaction(userUnfoldings);
    for (const std::string& feature : unfoldingSteps)
        UpdateUnfoldingStep(feature);
}

void UnfoldingStore::UpdateUnfoldingStep(const std::string& feature) {
    const int level = UnfoldingService::DetermineUserUnfoldingLevel(feature);
    // An unchanged level isn't written again. The level can also fall: if 3 is stored and only 2
    // is met now, 2 replaces it.
    if (level != userUnfoldings.Get(feature))
        userUnfoldings.Put(feature, level);
}

void UnfoldingStore::ClearSingletonInstance() {
    // Must name the same object and method as in the constructor, and comes before the base class
    // clears the instance.
    PrerequisiteService::RemoveGlobalObservation({this, &UnfoldingStore::OnAnyPrerequisiteUpdated});
    BaseStore::ClearSingletonInstance();
}

} // namespace Pellory
