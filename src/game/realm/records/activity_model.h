/*
 * Defines the results an activity can have for a participant and the base record that carries one.
 * Derived records can replace the tests for end and success, while the two fields stay common to
 * them.
 */
#pragma once

#include "runtime/enum_names.h"
#include "runtime/fields_fwd.h"
#include "runtime/object.h"

namespace Pellory {

/// How an activity ended for one participant.
NAMED_ENUM(ActivityModelResult,
           NONE = 0,
           NORMAL = 1,
           DEFENCE_SUCCESS = 2,
           DEFENCE_FAILURE = 3,
           ATTACK_SUCCESS = 4,
           RECALL = 5,
           CANCEL = 6,
           BOUNCED_ATTACK_FAILURE = 10,
           BOUNCED_NODE_DEPLETED = 11,
           BOUNCED_CLAN_MEMBER = 12,
           BOUNCED_SHIELDED = 13,
           BOUNCED_DEACTIVATED = 14,
           BOUNCED_MOVED = 15,
           BOUNCED_NOT_IN_CLAN = 16,
           BOUNCED_CLAN_ALREADY_HAS_IT = 17,
           BOUNCED_EJECTED_FROM_ISLAND = 18,
           BOUNCED_PVP_DISABLED = 19,
           BOUNCED_RAID_ENDED = 20,
           BOUNCED_DESPAWN = 21,
           BOUNCED_MARCHES_DISABLED = 22,
           BOUNCED_DEACTIVATED_AFTER_CAPTURING = 23,
           BOUNCED_INVALID = 1000);

/// Base of the records that report on one activity.
struct ActivityModel : Object {
    // NONE is never a success, so a record without a result fails IsSuccess even when completed.
    ActivityModelResult result = ActivityModelResult::NONE;
    bool completed = false;

    // The base version of IsSuccess calls this, so overriding it changes both answers.
    virtual bool IsEnded() const { return completed; }
    virtual bool IsSuccess() const;

    static void Describe(Fields<ActivityModel>& fields);
};

} // namespace Pellory
