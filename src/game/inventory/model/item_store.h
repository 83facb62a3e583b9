#pragma once

#include "app/stores/base_store.h"
#include "game/inventory/records/counter_unit.h"
#include "game/inventory/records/user_counter_unit.h"
#include "observation/observable_multi_map.h"

namespace Pellory {

class AccessibleTechTree;
struct GameState;

/// What the player and their group hold of each item, by item id. `InventoryService` has the queries.
class ItemStore : public BaseStore<ItemStore> {
public:
    ItemStore();

    void OnGameStateUpdate(const GameState& gameState);

    /// A holding stays when its count falls to 0.
    ObservableDictionary<int, Ref<UserCounterUnit>> userItems;
    ObservableDictionary<int, Ref<GroupCounterUnit>> groupItems;
    /// The holdings of at least one, of the items in the tables. It announces only changes of count.
    ObservableMultiMap<CounterUnit::Type, int, Ref<UserCounterUnit>> userItemsByType;

private:
    template <class Holding>
    using Update = std::optional<Dictionary<int, Ref<Holding>>>;

    /// These two merge: null removes a holding, and an older report is ignored.
    void OnUserItemsUpdate(const Update<UserCounterUnit>& update);
    /// No map at all leaves the group with nothing.
    void OnGroupItemsUpdate(const Update<GroupCounterUnit>& update);

    void OnTechTreeUpdated(const Ref<AccessibleTechTree>& tables);
    void UpdateUserItemsByType(int itemId);
};

} // namespace Pellory
