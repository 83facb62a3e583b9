#pragma once

#include "app/stores/base_store.h"
#include "game/home/records/construction.h"
#include "game/home/records/user_land_state.h"
#include "observation/observable_dictionary.h"

namespace Pellory {

struct GameState;

/// The player's home, which the server calls a city. Everything in it goes by land id.
class CityStore : public BaseStore<CityStore> {
public:
    /// A merge, in which a null record removes the land's.
    template <class Record>
    using Update = std::optional<Dictionary<int64_t, Ref<Record>>>;

    static constexpr int TOWNHALL_BUILDING_ID = 1;

    CityStore();

    void OnGameStateUpdate(const GameState& gameState);
    /// A row older than the one held is ignored.
    void OnUserLandStatesUpdate(const Update<UserLandState>& update);
    void OnExplorationTimerUpdate(const Update<Exploration>& update);
    void OnConstructionTimerUpdate(const Update<Construction>& update);

    /// Their order decides which land is which room.
    ObservableDictionary<int64_t, Ref<UserLandState>> userLands;
    ObservableDictionary<int64_t, Ref<Exploration>> userExplorations;
    ObservableDictionary<int64_t, Ref<Construction>> userConstructions;
};

} // namespace Pellory
