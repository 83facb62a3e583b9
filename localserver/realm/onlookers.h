#pragma once

#include "localserver/core/player.h"

namespace LocalServer {

/// Whom a march or an activity concerns, wherever they look: its target, and of a rally also both crews.
std::vector<int> PlayersConcerned(State& state, const Value& record);

} // namespace LocalServer
