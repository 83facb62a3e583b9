#pragma once

#include "localserver/core/player.h"

namespace LocalServer {

/// The player's line on the leaderboard of status.
ValueDictionary StandingOf(const Player& player);

/// The crews' lines on theirs, by their ids.
ValueDictionary CrewStandings(State& state);

} // namespace LocalServer
