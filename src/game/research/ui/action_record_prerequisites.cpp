/*
 * Answers conditions on action counts. `GetActionRecordAmountForActionName` maps an action's name
 * to its id and looks that up in the player's and the group's records. The value of a single leaf
 * and the evaluation of a whole rule both use it, so they agree on the count.
 */
#include "game/research/ui/action_record_prerequisites.h"

#include "game/core/tables/tech_tree_store.h"
#include "game/research/model/action_record_store.h"

namespace Pellory {

int64_t EntityActionRecordsPrerequisiteGroupFactory::GetActionRecordAmountForActionName(const std::string& actionName) {
    const Ref<ActionRecord>& action = TechTreeStore::Tables().actionRecords[actionName];
    if (!action)
        return 0;
    // An action can be counted for the player or for the crew.
    const ActionRecordStore& store = ActionRecordStore::Instance();
    const Ref<EntityActionRecord> groupRecord = store.groupActionRecords.Get(action->actionId);
    // The two amounts are never added. If the player's record says 0 and the group's says 7, the
    // result is 0.
    const Ref<EntityActionRecord> record = store.userActionRecords.Get(action->actionId, /*fallback=*/groupRecord);
    return record ? record->amount : 0;
}

std::string EntityActionRecordsPrerequisiteGroupFactory::GetPrerequisiteName(const BasicPrerequisite& leaf) const {
    return leaf.HasIdStringAndOperand() ? Format("{0}: {1}", leaf.prerequisiteIdString, leaf.operand) : "";
}

int64_t EntityActionRecordsPrerequisiteGroupFactory::GetPrerequisiteValue(const BasicPrerequisite& leaf) const {
    return leaf.HasIdStringAndOperand() ? GetActionRecordAmountForActionName(leaf.prerequisiteIdString) : 0;
}

PrerequisiteEvalResult
EntityActionRecordsPrerequisiteGroupFactory::EvalPrerequisite(const BasePrerequisite& rule) const {
    return rule.EvalByIdString(&GetActionRecordAmountForActionName);
}

} // namespace Pellory
