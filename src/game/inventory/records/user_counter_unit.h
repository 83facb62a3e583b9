#pragma once

#include "runtime/fields_fwd.h"
#include "runtime/object.h"

namespace Pellory {

/// How many of one item the player owns.
struct UserCounterUnit : Object {
    int64_t count = 0;
    int counterUnitId = 0;
    /// The record with the higher value is the newer one.
    int64_t lastModified = 0;

    static void Describe(Fields<UserCounterUnit>& fields);
};

/// How many of one item the player's crew owns.
struct GroupCounterUnit : Object {
    int groupId = 0;
    int count = 0;
    int counterUnitId = 0;
    int64_t lastModified = 0;

    static void Describe(Fields<GroupCounterUnit>& fields);
};

} // namespace Pellory
