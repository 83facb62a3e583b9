#pragma once

#include "localserver/core/player.h"

namespace LocalServer {

/// Called when a player was beaten at home. Gives them a shield for an hour, and sends a letter that says what was
/// taken, what would have helped, and where the winner lives.
void ConsoleLoser(const Player& loser, const Value& report);

} // namespace LocalServer
