#pragma once

#include "localserver/core/player.h"

namespace LocalServer {

/// Whether the player is attacking somebody, or somebody is attacking the player's home. Also true while the player
/// waits for the first attack on their home, of which they were warned. Rallies against rivals, and rallies that the
/// player has only joined, don't count as attacks.
bool IsExpectingFight(const Player& player);

} // namespace LocalServer
