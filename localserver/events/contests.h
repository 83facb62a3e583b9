#pragma once

#include "localserver/core/player.h"

namespace LocalServer {

/// What a player has done for a crew counts for no other.
void ForgetCrewPoints(const Player& player);

} // namespace LocalServer
