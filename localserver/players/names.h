#pragma once

#include "localserver/core/call.h"

namespace LocalServer {

/// What a call would have that player be called. Refuses it when it is no single word, too long, or somebody else's.
std::string NewName(const Call& call, std::string_view parameter, int userId);

/// For a newcomer who names none.
std::string SpareName(State& state, int userId);

} // namespace LocalServer
