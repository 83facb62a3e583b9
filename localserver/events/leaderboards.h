#pragma once

#include "localserver/core/player.h"

namespace LocalServer {

/// The player's line on the leaderboard of status.
ValueDictionary StandingOf(const Player& player);

} // namespace LocalServer
