#pragma once

#include "localserver/core/player.h"

namespace LocalServer {

/// Opens all that the player's level has to offer, without a word.
void OpenWhatIsDue(const Player& player);
/// Whether it is open, and nothing is still to be said of it.
bool IsIntroduced(const Player& player, int noveltyId);

} // namespace LocalServer
