#pragma once

#include "localserver/core/player.h"

namespace LocalServer {

/// The type of those that are studied.
constexpr int researchType = 2;

/// The level that the player holds of a research or another requirement, or 0.
int LevelOf(const Player& player, const DocumentId& requirementId);

/// Gives back what something with an "expiry_date" has lost while the system's clock was ahead; see `Game::OnLeap`.
void RestoreTime(const Player& player, const ValueDictionary& held, int64_t since, int64_t leap);

} // namespace LocalServer
