#pragma once

#include "localserver/core/game.h"

namespace LocalServer {

/// Returns a handler that runs `handler`, but not again if a client repeats a successful call because it has lost the
/// answer. The client then gets what `handler` answered the first time, and the player's current values of
/// `membersToRefresh`. `idParameter` names the parameter by which a repeated call is recognised.
PlayerHandler Idempotent(PlayerHandler handler, std::vector<std::string> membersToRefresh,
                         std::string idParameter = "idempotency_key");

} // namespace LocalServer
