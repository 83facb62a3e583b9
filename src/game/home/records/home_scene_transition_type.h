#pragma once

#include "runtime/enum_names.h"

namespace Pellory {

/// The first argument of the home scene, except at the start-up, when it has none.
NAMED_ENUM(HomeSceneTransitionType, ToOwner, ToNeighbour, FromNeighbour);

} // namespace Pellory
