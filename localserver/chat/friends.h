#pragma once

#include "localserver/core/player.h"

namespace LocalServer {

/// Shows all who are friends with the player, or may become so, who they are by now.
void ShowToFriends(const Player& player);

} // namespace LocalServer
