#pragma once

#include "localserver/core/call.h"

namespace LocalServer {

/// Returns the new name for a player from a parameter of the call. Refuses the call if the name isn't a single word, if
/// it is too long, or if another player has it.
std::string RequireNewName(const Call& call, std::string_view parameter, int userId);

/// Returns other players whose name contains this text, but not more than twenty. Upper and lower case don't matter.
std::vector<Player> FindByName(const Player& searcher, const std::string& name);

/// Returns a name that nobody has, for a new player who has not chosen one.
std::string UnusedName(State& state, int userId);

} // namespace LocalServer
