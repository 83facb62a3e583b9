/*
 * Keeps the action records of the player and of the active group apart, each under its action id.
 * Responses and game state updates both end in `OnEntityActionRecordUpdate`, and a change of the
 * active group removes the records of other groups.
 */
#include "game/research/model/action_record_store.h"

#include "game/core/records/game_state.h"
#include "game/groups/model/group_store.h"
#include "game/research/ui/action_record_prerequisites.h"

namespace Pellory {

ActionRecordStore::ActionRecordStore() {
    storeTrx.AddAll(userActionRecords, groupActionRecords);
    AddResponseHook("entity_action_records", {this, &ActionRecordStore::OnEntityActionRecordUpdate});
    GroupStore::Instance().activeGroupId.Observe(
        {this, [this] { OnGroupChange(GroupStore::Instance().activeGroupId.Val()); }});
    AddPrerequisiteGroup<EntityActionRecordsPrerequisiteGroupFactory>(userActionRecords, groupActionRecords);
}

void ActionRecordStore::OnGameStateUpdate(const GameState& gameState) {
    if (gameState.entityActionRecords)
        OnEntityActionRecordUpdate(*gameState.entityActionRecords);
}

// A later record for the same action takes the place of the earlier one. Records of other entity
// types are ignored.
void ActionRecordStore::OnEntityActionRecordUpdate(const std::vector<Ref<EntityActionRecord>>& records) {
    for (const Ref<EntityActionRecord>& record : records) {
        if (record->entityType == EntityActionRecord::EntityType::USER)
            userActionRecords.Put(record->actionId, record);
        else if (record->entityType == EntityActionRecord::EntityType::GROUP)
            groupActionRecords.Put(record->actionId, record);
    }
}

void ActionRecordStore::OnGroupChange(std::optional<int> activeGroupId) {
    const TransactionScope transaction(groupActionRecords);
    for (const Ref<EntityActionRecord>& record : groupActionRecords.Values()) {
        // With no active group, `activeGroupId` is empty and equals no id, so all group records
        // go.
        if (record->entityId != activeGroupId)
            groupActionRecords.Remove(record->actionId);
    }
}

} // namespace Pellory
