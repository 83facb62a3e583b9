#pragma once

#include "localserver/core/call.h"

namespace LocalServer {

/// What a call would have that player be called. Refuses it when it is no single word, too long, or somebody else's.
std::string NewName(const Call& call, std::string_view parameter, int userId);

/// Those whose name has that text in it, whatever its case, but for the one who asks.
std::vector<Player> FindByName(const Player& asking, const std::string& name);

/// For a newcomer who names none.
std::string SpareName(State& state, int userId);

} // namespace LocalServer
