#pragma once

#include "localserver/core/player.h"

namespace LocalServer {

/// Sends the player's current name and avatar to their friends, and to everybody with whom a request for friendship is
/// open.
void ShowToFriends(const Player& player);

} // namespace LocalServer
