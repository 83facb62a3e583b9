#pragma once

#include "localserver/core/player.h"

namespace LocalServer {

/// The level that the player holds of a research or another requirement, or 0.
int LevelOf(const Player& player, const DocumentId& requirementId);

} // namespace LocalServer
