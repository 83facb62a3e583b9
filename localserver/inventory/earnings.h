#pragma once

#include "localserver/core/player.h"

namespace LocalServer {

/// What others have paid to the player waits, safe from thieves, until it is collected.
void AddEarnings(const Player& player, int resourceType, int64_t amount);

} // namespace LocalServer
