#pragma once

#include "runtime/enum_names.h"

namespace Pellory {

/// The first argument of the home scene: whose home it shows, and whether the player returns from another player's
/// home. Without arguments, the scene shows the player's own home.
NAMED_ENUM(HomeSceneTransitionType, ToOwner, ToNeighbour, FromNeighbour);

} // namespace Pellory
