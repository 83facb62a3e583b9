#pragma once

#include "app/stores/base_store.h"
#include "game/events/records/competition_instance.h"
#include "observation/observable_dictionary.h"

namespace Pellory {

struct GameState;

/// The competition instances that the server has sent, and the player's progress in each of them. The keys of both
/// dictionaries are instance ids.
class CompetitionStore : public BaseStore<CompetitionStore> {
public:
    CompetitionStore();

    void OnGameStateUpdate(const GameState& gameState);

    ObservableDictionary<int64_t, Ref<CompetitionInstance>> competitionInstances;
    ObservableDictionary<int64_t, Ref<UserCompetition>> competitionProgresses;
    /// The date of the latest change to any instance. Polls send it, and the server may leave out older changes.
    int64_t lastInstanceUpdatedDate = 0;

private:
    /// This and the next function merge `update` into the store. A null value removes the entry with the same key.
    void OnCompetitionInstancesUpdate(const Dictionary<int64_t, Ref<CompetitionInstance>>& update);
    void OnCompetitionProgressesUpdate(const Dictionary<int64_t, Ref<UserCompetition>>& update);
};

} // namespace Pellory
