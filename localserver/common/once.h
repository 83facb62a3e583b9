#pragma once

#include "localserver/core/game.h"

namespace LocalServer {

/// Makes a call take effect once for each value of the parameter `key`, since a client that has lost the answer sends
/// the call again. It then gets what the handler had answered, and `members` as they are by now.
PlayerHandler Once(PlayerHandler handler, std::vector<std::string> members, std::string key = "idempotency_key");

} // namespace LocalServer
