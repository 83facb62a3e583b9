#pragma once

#include "localserver/core/player.h"

namespace LocalServer {

/// Returns the players who must be told about a march or an activity, whatever part of the city they look at. These are
/// the player whom it targets and, for a rally, the crewmates of its owner and of the target. Players who aren't
/// connected or live in another world are left out.
std::vector<int> OtherPlayersToNotify(State& state, const Value& record);
/// Returns a "world_state" with the objects of the player and their crewmates, and with the marches and activities that
/// target one of them.
DictionaryRef WorldStateOfCrew(const Player& player);

} // namespace LocalServer
