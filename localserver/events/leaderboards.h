#pragma once

#include "localserver/core/player.h"

#include <map>

namespace LocalServer {

/// The place of a player or a crew in a ranking.
struct Place {
    int id;
    int64_t score;
    int rank = 0;
};

/// Ranks players or crews, the highest score first. `scores` maps their ids to their scores. Equal scores get the same
/// rank, and a score of 0 gets no place.
std::vector<Place> Rank(const std::map<int, int64_t>& scores);

/// Returns the player's line on the leaderboard that ranks players by their status. Empty if the player's status is 0,
/// or if their account was deleted.
DictionaryRef StandingOf(const Player& player);

/// Returns the leaderboard that ranks crews by their status. The keys are the crews' ids. Crews whose status is 0 are
/// left out.
DictionaryRef CrewStandings(State& state);

} // namespace LocalServer
