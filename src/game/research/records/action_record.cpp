/*
 * Registers the members of the action records under their field names. Both records have an
 * `action_id`, through which a count can be matched with the action's name.
 */
#include "game/research/records/action_record.h"

#include "runtime/fields.h"

namespace Pellory {

void ActionRecord::Describe(Fields<ActionRecord>& fields) {
    fields.Add("action_id", &ActionRecord::actionId).Add("action_name", &ActionRecord::actionName);
}

void EntityActionRecord::Describe(Fields<EntityActionRecord>& fields) {
    fields.Add("entity_type", &EntityActionRecord::entityType)
        .Add("entity_id", &EntityActionRecord::entityId)
        .Add("action_id", &EntityActionRecord::actionId)
        .Add("amount", &EntityActionRecord::amount);
}

} // namespace Pellory
