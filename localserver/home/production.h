#pragma once

#include "localserver/core/player.h"

namespace LocalServer {

/// Sets each resource's rate from the player's attributes. What is waiting to be collected stays.
void UpdateProduction(const Player& player);

/// Returns how much of the resource was waiting, and starts producing anew.
int64_t TakeProduce(const Player& player, int resourceType);

} // namespace LocalServer
