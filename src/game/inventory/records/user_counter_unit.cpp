/*
 * Maps the item counts of a player and of a group to their keys in the data.
 */
#include "game/inventory/records/user_counter_unit.h"

#include "runtime/fields.h"

namespace Pellory {

void UserCounterUnit::Describe(Fields<UserCounterUnit>& fields) {
    fields.Add("count", &UserCounterUnit::count)
        .Add("counter_unit_id", &UserCounterUnit::counterUnitId)
        .Add("last_modified", &UserCounterUnit::lastModified);
}

// `count` is an int here but 64 bits wide in `UserCounterUnit`, so check the range when moving
// counts between them.
void GroupCounterUnit::Describe(Fields<GroupCounterUnit>& fields) {
    fields.Add("group_id", &GroupCounterUnit::groupId)
        .Add("count", &GroupCounterUnit::count)
        .Add("counter_unit_id", &GroupCounterUnit::counterUnitId)
        .Add("last_modified", &GroupCounterUnit::lastModified);
}

} // namespace Pellory
