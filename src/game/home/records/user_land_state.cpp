/*
 * Pairs string keys with the members of a player's land record. Building id and level are
 * optional, so both can be absent.
 */
#include "game/home/records/user_land_state.h"

#include "runtime/fields.h"

namespace Pellory {

void UserLandState::Describe(Fields<UserLandState>& fields) {
    fields.Add("land_id", &UserLandState::landId)
        .Add("state", &UserLandState::state)
        .Add("building_id", &UserLandState::buildingId)
        .Add("building_level", &UserLandState::buildingLevel)
        .Add("row_version", &UserLandState::rowVersion);
}

} // namespace Pellory
