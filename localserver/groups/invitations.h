#pragma once

#include "localserver/core/state.h"

namespace LocalServer {

/// All that a crew has sent, as when it ends.
void WithdrawInvitations(State& state, int crewId);

} // namespace LocalServer
