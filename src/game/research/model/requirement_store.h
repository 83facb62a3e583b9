#pragma once

#include "app/stores/base_store.h"
#include "game/research/records/user_requirement.h"
#include "observation/observable_dictionary.h"

namespace Engine {
class Routine;
}

namespace Pellory {

struct GameState;

/// The requirement levels that the player holds, and the running researches. The keys of both dictionaries are
/// requirement ids.
class RequirementStore : public BaseStore<RequirementStore> {
public:
    RequirementStore();

    void OnGameStateUpdate(const GameState& gameState);

    /// Expired levels aren't removed from this dictionary, so check `UserRequirementExtension::NotExpired`. When a
    /// level expires, the observers are notified as if it had changed.
    ObservableDictionary<int64_t, Ref<UserRequirement>> userRequirements;
    /// The researches that were started and aren't completed yet. The keys are the ids of their requirements.
    ObservableDictionary<int64_t, Ref<Research>> researches;

private:
    /// Merges `update` into the store. A null value removes the entry. If the player now holds the level that a running
    /// research leads to, the research is removed.
    void ProcessUserRequirements(const Dictionary<int, Ref<UserRequirement>>& update);
    /// Replaces all running researches.
    void ProcessResearches(const std::vector<Ref<Research>>& runningResearches);
    void OnSingleResearchUpdate(const Ref<Research>& research);
    void ReportCountToAchievements() const;

    void RestartExpiryCheck();
    Routine CheckExpiredRequirements();

    /// The ids of the requirements whose level is going to expire.
    HashSet<int64_t> expirableRequirements;
};

} // namespace Pellory
