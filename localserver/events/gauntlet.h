#pragma once

#include "localserver/core/player.h"

namespace LocalServer {

/// Starts a new gauntlet for the player. Its first day begins now, and the other days are scheduled.
void BeginGauntlet(const Player& player);

} // namespace LocalServer
