#pragma once

#include "app/stores/base_store.h"
#include "game/home/records/construction.h"
#include "game/home/records/user_land_state.h"
#include "observation/observable_dictionary.h"

namespace Pellory {

struct GameState;

/// The player's home, which the server calls a city. The keys of all dictionaries are land ids.
class CityStore : public BaseStore<CityStore> {
public:
    /// Changes to merge into the store. The keys are land ids. A null value removes the entry of this land.
    template <class Record>
    using Update = std::optional<Dictionary<int64_t, Ref<Record>>>;

    static constexpr int TOWNHALL_BUILDING_ID = 1;

    CityStore();

    void OnGameStateUpdate(const GameState& gameState);
    /// Merges the lands into the store. Ignores a land that is older than the stored one.
    void OnUserLandStatesUpdate(const Update<UserLandState>& update);
    void OnExplorationTimerUpdate(const Update<Exploration>& update);
    void OnConstructionTimerUpdate(const Update<Construction>& update);

    /// The player's lands. The bedrooms in the home scene have the same order as their lands here.
    ObservableDictionary<int64_t, Ref<UserLandState>> userLands;
    ObservableDictionary<int64_t, Ref<Exploration>> userExplorations;
    ObservableDictionary<int64_t, Ref<Construction>> userConstructions;
};

} // namespace Pellory
