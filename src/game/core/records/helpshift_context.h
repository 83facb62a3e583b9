#pragma once

#include "runtime/fields_fwd.h"
#include "runtime/object.h"

namespace Pellory {

/// What the help desk is told about a player who writes to it.
struct HelpshiftContext : Object {
    float recentSpend = 0;
    int daysSinceUserCreation = 0;

    static void Describe(Fields<HelpshiftContext>& fields);
};

} // namespace Pellory
