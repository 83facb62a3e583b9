#pragma once

#include "runtime/enum_names.h"
#include "runtime/fields_fwd.h"
#include "runtime/object.h"

#include <optional>

namespace Pellory {

NAMED_ENUM(LandState, LOCKED = 100, PVE = 200, UNEXPLORED = 300, COLLECTABLE = 400, UNBUILT = 500, BUILT = 600);

/// The player's record of one land in the home. Each land has space for one room.
struct UserLandState : Object {
    int landId = 0;
    LandState state{};
    std::optional<int> buildingId;
    std::optional<int> buildingLevel;
    int64_t rowVersion = 0;

    static void Describe(Fields<UserLandState>& fields);
};

} // namespace Pellory
