#pragma once

#include "localserver/core/player.h"

namespace LocalServer {

/// Corrects what the player sees of the crew's loyalty. Keys are lost with the crew.
void UpdateLoyalty(const Player& player);

} // namespace LocalServer
