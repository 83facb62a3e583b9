#pragma once

#include "localserver/core/player.h"

namespace LocalServer {

/// The players who must be told about a march or an activity, whatever part of the city they look at: its target and,
/// for a rally, the crews of both sides. Leaves out players who are not connected, or who live in another world.
std::vector<int> PlayersConcerned(State& state, const Value& record);
/// A "world_state" with all objects of the player and their crewmates, and with the marches and activities that target
/// one of them.
ValueDictionary AffairsOf(const Player& player);

} // namespace LocalServer
