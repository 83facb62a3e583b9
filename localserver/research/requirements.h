#pragma once

#include "localserver/core/player.h"

namespace LocalServer {

/// The type of those that are studied.
constexpr int researchType = 2;

/// The level that the player holds of a research or another requirement, or 0.
int LevelOf(const Player& player, const DocumentId& requirementId);

} // namespace LocalServer
