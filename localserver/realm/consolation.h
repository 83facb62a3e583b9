#pragma once

#include "localserver/core/player.h"

namespace LocalServer {

/// Gives a player who was beaten at home a shield for an hour. Unless the player is a neighbour, also sends them a mail
/// that says what was taken, what would have helped, and where the winner lives.
void GiveConsolationTo(const Player& loser, const Value& report);

} // namespace LocalServer
