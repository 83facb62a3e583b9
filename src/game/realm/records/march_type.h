#pragma once

#include "runtime/enum_names.h"

namespace Pellory {

/// The types of marches. The field `objectType` of a march contains one of these numbers.
NAMED_ENUM(MarchType,
           ALL = 0,
           USER_SCOUTING = 201,
           USER_CASTING = 202,
           USER_RESOURCE = 205,
           USER_OFFENSIVE_DYNAMIC = 208,
           USER_REUSABLE = 220,
           PVE_OFFENSIVE_STATIC = 250,
           PVE_OFFENSIVE_DYNAMIC = 258,
           NONE = 999999999);

/// The purpose of a march.
NAMED_ENUM(Intent,
           SOLO_PVE = 1,
           SOLO_PVP = 2,
           RALLY_PVE = 3,
           RALLY_PVP = 4,
           IDLE = 5,
           GATHERING = 6,
           GATHERING_ATTACK = 7,
           STATIONING_OFFENSIVE_REINFORCE_WONDER_RALLY = 9,
           DEFENSIVE_REINFORCE = 10,
           OFFENSIVE_REINFORCE_PVP_RALLY = 11,
           OFFENSIVE_REINFORCE_PVE_RALLY = 12,
           OFFENSIVE_REINFORCE_WONDER_RALLY = 13,
           IDLE_ATTACK = 14,
           DUMPING = 15);

} // namespace Pellory
