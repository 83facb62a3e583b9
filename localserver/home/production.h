#pragma once

#include "localserver/core/player.h"

namespace LocalServer {

/// Updates how fast each resource is produced, which depends on the player's attributes. A higher speed doesn't change
/// the amount that already waits to be collected.
void UpdateProduction(const Player& player);

/// Returns how much of the resource has been produced since the player last collected it, and resets this amount to 0.
/// The caller must give the amount to the player.
int64_t TakeProduce(const Player& player, int resourceType);

} // namespace LocalServer
