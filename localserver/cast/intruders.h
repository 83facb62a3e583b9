#pragma once

#include "localserver/core/player.h"

namespace LocalServer {

/// Whether one of the player's is on the way to a fight, or somebody to the player's home, or has been announced for
/// the first time.
bool IsExpectingDrama(const Player& player);

} // namespace LocalServer
