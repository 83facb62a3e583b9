#pragma once

#include "localserver/core/player.h"

namespace LocalServer {

/// For a start at which the save could not be read: whoever has played on it is told at their next login.
void NoteLoss(State& state);
/// What the player is told while logging in, or null.
Value StartupNoticeFor(const Player& player);

} // namespace LocalServer
