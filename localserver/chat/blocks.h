#pragma once

#include "localserver/core/player.h"

namespace LocalServer {

/// Refuses the call when either has blocked the other.
void RequireNoBlock(const Player& player, const Player& other);

} // namespace LocalServer
