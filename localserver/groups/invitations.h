#pragma once

#include "localserver/core/player.h"

namespace LocalServer {

/// All that a crew has sent, as when it ends.
void WithdrawInvitations(State& state, int crewId);
/// Whoever has a crew has no more use for them.
void WithdrawInvitationsTo(const Player& player);

} // namespace LocalServer
