#pragma once

#include "runtime/enum_names.h"
#include "runtime/fields_fwd.h"
#include "runtime/object.h"

#include <optional>

namespace Pellory {

NAMED_ENUM(LandState, LOCKED = 100, PVE = 200, UNEXPLORED = 300, COLLECTABLE = 400, UNBUILT = 500, BUILT = 600);

/// One land, or room, of the player's home.
struct UserLandState : Object {
    int landId = 0;
    LandState state{};
    std::optional<int> buildingId;
    std::optional<int> buildingLevel;
    int64_t rowVersion = 0;

    static void Describe(Fields<UserLandState>& fields);
};

/// What follows from the state of a land.
class UserLandStateExtension {
public:
    /// The item under which a gain of influence is shown as a reward.
    static constexpr int REWARD_ID_INFLUENCE = 24090523;
    static constexpr const char* ATTRIBUTE_INFLUENCE = "protected_status_addition";

    /// The state's number, plus the level once it is built: what prerequisites compare.
    static int GetLandStateWithBuildingLevel(const UserLandState& land);
};

} // namespace Pellory
