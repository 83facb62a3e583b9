#pragma once

#include "localserver/core/player.h"

namespace LocalServer {

/// Updates the loyalty level of the player's crew, which the player's client shows. A player who has left a crew loses
/// the keys that they have found in its chests.
void UpdateLoyalty(const Player& player);

} // namespace LocalServer
