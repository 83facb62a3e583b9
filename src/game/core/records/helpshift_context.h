#pragma once

#include "runtime/fields_fwd.h"
#include "runtime/object.h"

namespace Pellory {

/// Facts about the player that the client passes on to the help desk, where the support staff can see them.
struct HelpshiftContext : Object {
    float recentSpend = 0;
    int daysSinceUserCreation = 0;

    static void Describe(Fields<HelpshiftContext>& fields);
};

} // namespace Pellory
