/*
 * Judges success from the end and the result of an activity, and maps both fields to data keys.
 */
#include "game/realm/records/activity_model.h"

#include "runtime/fields.h"

namespace Pellory {

bool ActivityModel::IsSuccess() const {
    using enum ActivityModelResult;
    // IsEnded is virtual, so a derived record's own test of the end counts here.
    return IsEnded() && (result == NORMAL || result == DEFENCE_SUCCESS || result == ATTACK_SUCCESS);
}

void ActivityModel::Describe(Fields<ActivityModel>& fields) {
    fields.Add("result", &ActivityModel::result).Add("completed", &ActivityModel::completed);
}

} // namespace Pellory
