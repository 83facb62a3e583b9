#pragma once

#include "localserver/core/player.h"

namespace LocalServer {

/// The "type" of the requirements that players get by research.
constexpr int researchType = 2;

/// Returns the level at which the player has a requirement, such as a research. Also counts a requirement that has
/// expired. 0 if the player has never had it.
int LevelOf(const Player& player, const DocumentId& requirementId);

/// Extends a timed perk or a subscription by the time that it lost while the system's clock was ahead. `held` is its
/// record, and `since` is when the player got it. `leap` is the parameter `seconds` of `Game::OnLeap`.
void RestoreTime(const Player& player, const ValueDictionary& held, int64_t since, int64_t leap);

} // namespace LocalServer
