#pragma once

#include "localserver/core/player.h"

namespace LocalServer {

/// Opens all that the player's level has to offer, without a word.
void OpenWhatIsDue(const Player& player);

} // namespace LocalServer
