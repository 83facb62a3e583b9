#pragma once

#include "localserver/core/player.h"

namespace LocalServer {

/// Adds resources that the player has earned from other players. They wait until the player collects them. Until then,
/// attackers can't take them.
void AddEarnings(const Player& player, int resourceType, int64_t amount);

} // namespace LocalServer
