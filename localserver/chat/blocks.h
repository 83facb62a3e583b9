#pragma once

#include "localserver/core/player.h"

namespace LocalServer {

/// Refuses the call when either has blocked the other, or the other has left the game for good.
void RequireContact(const Player& player, const Player& other);

/// Shows all who have blocked the player who that is by now.
void ShowToBlockers(const Player& player);

} // namespace LocalServer
