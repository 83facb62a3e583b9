#pragma once

#include "app/stores/base_store.h"
#include "game/research/records/action_record.h"
#include "observation/observable_dictionary.h"

namespace Pellory {

struct GameState;

/// How often the player, and the player's crew, have performed the actions that the server counts.
class ActionRecordStore : public BaseStore<ActionRecordStore> {
public:
    ActionRecordStore();

    void OnGameStateUpdate(const GameState& gameState);
    /// Removes the action records of all crews except the crew `activeGroupId`, which the player is in now.
    void OnGroupChange(std::optional<int> activeGroupId);

    /// The keys of both dictionaries are action ids.
    ObservableDictionary<int, Ref<EntityActionRecord>> userActionRecords;
    ObservableDictionary<int, Ref<EntityActionRecord>> groupActionRecords;

private:
    void OnEntityActionRecordUpdate(const std::vector<Ref<EntityActionRecord>>& records);
};

} // namespace Pellory
