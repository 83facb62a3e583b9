#pragma once

#include "localserver/core/player.h"

namespace LocalServer {

/// Sets the neighbour's resources to the "savings" in `data/server/neighbours.json`, whatever the neighbour has earned,
/// lost or spent. This is done regularly, so that attackers find about the same amounts each time.
void ResetResources(const Player& neighbour);

} // namespace LocalServer
