#pragma once

#include "localserver/core/player.h"

namespace LocalServer {

/// Whom a march or an activity concerns, wherever they look: its target, and of a rally also both crews.
std::vector<int> PlayersConcerned(State& state, const Value& record);
/// A "world_state" with what is the player's or their crew's, and what is on its way to either.
ValueDictionary AffairsOf(const Player& player);

} // namespace LocalServer
