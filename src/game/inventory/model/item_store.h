#pragma once

#include "app/stores/base_store.h"
#include "game/inventory/records/counter_unit.h"
#include "game/inventory/records/user_counter_unit.h"
#include "observation/observable_multi_map.h"

namespace Pellory {

class AccessibleTechTree;
struct GameState;

/// How many of each item the player and their crew own. The keys are item ids. `InventoryService` has the queries.
class ItemStore : public BaseStore<ItemStore> {
public:
    ItemStore();

    void OnGameStateUpdate(const GameState& gameState);

    /// Can contain items with a count of 0.
    ObservableDictionary<int, Ref<UserCounterUnit>> userItems;
    ObservableDictionary<int, Ref<GroupCounterUnit>> groupItems;
    /// The player's items by type. Contains only items that are in the tables and of which the player has at least one.
    /// Observers are notified only if a count changes.
    ObservableMultiMap<CounterUnit::Type, int, Ref<UserCounterUnit>> userItemsByType;

private:
    template <class Holding>
    using Update = std::optional<Dictionary<int, Ref<Holding>>>;

    /// This and the next function merge `update` into the store. A null value removes the item. A record that is older
    /// than the stored one is ignored.
    void OnUserItemsUpdate(const Update<UserCounterUnit>& update);
    /// Removes all items of the crew if `update` isn't set.
    void OnGroupItemsUpdate(const Update<GroupCounterUnit>& update);

    void OnTechTreeUpdated(const Ref<AccessibleTechTree>& tables);
    void UpdateUserItemsByType(int itemId);
};

} // namespace Pellory
