#pragma once

#include "localserver/core/player.h"

namespace LocalServer {

/// Makes the server notify players that saved data was lost. Each player who is still in the save is notified
/// at their next login. If the save is empty, only the first new player is notified.
void NotifyOfLostData(State& state);
/// Returns the startup notice, which the player sees when the game starts or resumes. Null if there is none.
Value StartupNoticeFor(const Player& player);

} // namespace LocalServer
