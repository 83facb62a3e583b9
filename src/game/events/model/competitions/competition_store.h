#pragma once

#include "app/stores/base_store.h"
#include "game/events/records/competition_instance.h"
#include "observation/observable_dictionary.h"

namespace Pellory {

struct GameState;

/// The runs of competitions that the server has told of, and the player's standing in each, both by instance id.
class CompetitionStore : public BaseStore<CompetitionStore> {
public:
    CompetitionStore();

    void OnGameStateUpdate(const GameState& gameState);

    ObservableDictionary<int64_t, Ref<CompetitionInstance>> competitionInstances;
    ObservableDictionary<int64_t, Ref<UserCompetition>> competitionProgresses;
    /// The latest change of any instance. A poll sends it, so as to be told only what is newer.
    int64_t lastInstanceUpdatedDate = 0;

private:
    /// Both are merges, in which null removes.
    void OnCompetitionInstancesUpdate(const Dictionary<int64_t, Ref<CompetitionInstance>>& update);
    void OnCompetitionProgressesUpdate(const Dictionary<int64_t, Ref<UserCompetition>>& update);
};

} // namespace Pellory
