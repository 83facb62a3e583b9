#pragma once

#include "runtime/enum_names.h"

namespace Pellory {

/// The types of activities. The field `objectType` of an activity contains one of these numbers.
NAMED_ENUM(ActivityType,
           COMBAT = 300,
           OFFENSIVE_REINFORCE = 301,
           DEFENSIVE_REINFORCE = 302,
           RESOURCE_GATHERING = 304,
           WONDER_CAPTURING = 305,
           OFFENSIVE_REINFORCE_WONDER = 306,
           REWARD_DUMPING = 307);

/// The values of `level` for an attack and for the marches that go to it.
enum class ActivityLevel { SOLO_COMBAT = 1, RALLY_COMBAT };

enum class ActivityModelType { CROWD_COMBAT = 1, WONDER_CAPTURING };

} // namespace Pellory
