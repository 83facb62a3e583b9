#pragma once

#include "localserver/core/player.h"

#include <map>

namespace LocalServer {

/// Of a player or a crew.
struct Place {
    int id;
    int64_t score;
    int rank = 0;
};

/// The best first. Equal scores share a rank, and who has none has no place.
std::vector<Place> Rank(const std::map<int, int64_t>& scores);

/// The player's line on the leaderboard of status.
ValueDictionary StandingOf(const Player& player);

/// The crews' lines on theirs, by their ids.
ValueDictionary CrewStandings(State& state);

} // namespace LocalServer
