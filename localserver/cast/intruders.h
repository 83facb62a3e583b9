#pragma once

#include "localserver/core/player.h"

namespace LocalServer {

/// Whether somebody is on the way to the player's home, or has been announced for the first time.
bool IsInTrouble(const Player& player);

} // namespace LocalServer
