#pragma once

#include "app/stores/base_store.h"
#include "game/research/records/user_requirement.h"
#include "observation/observable_dictionary.h"

namespace Engine {
class Routine;
}

namespace Pellory {

struct GameState;

/// The levels that the player holds and the researches that are running, both by requirement id.
class RequirementStore : public BaseStore<RequirementStore> {
public:
    RequirementStore();

    void OnGameStateUpdate(const GameState& gameState);

    /// An expired level stays, so readers ask `UserRequirementExtension::NotExpired`. Observers hear
    /// of an expiry as of a change to the same level.
    ObservableDictionary<int64_t, Ref<UserRequirement>> userRequirements;
    ObservableDictionary<int64_t, Ref<Research>> researches;

private:
    /// A merge, in which null removes a level.
    void ProcessUserRequirements(const Dictionary<int, Ref<UserRequirement>>& update);
    /// Replaces them all.
    void ProcessResearches(const std::vector<Ref<Research>>& running);
    void OnSingleResearchUpdate(const Ref<Research>& research);
    void ReportResearchCount() const;

    void RestartExpiryCheck();
    Routine CheckExpiredRequirements();

    /// The ids of the levels whose expiry is still to come.
    HashSet<int64_t> expirableRequirements;
};

} // namespace Pellory
