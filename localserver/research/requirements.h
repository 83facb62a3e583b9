#pragma once

#include "localserver/core/player.h"

namespace LocalServer {

/// The "type" of the requirements that players get by research.
constexpr int researchType = 2;

/// Returns the level at which the player has a requirement, such as a research. Also counts a requirement that has
/// expired. 0 if the player has never had it.
int LevelOf(const Player& player, const DocumentId& requirementId);

/// Can extend a timed perk or a subscription if the system's clock was put back, because it may have lost time while
/// the clock was ahead. `record` is what is saved about it, and `receivedAt` is when the player got it. `jumpSeconds`
/// is the parameter `seconds` of `Game::OnTimeJump`.
void RestoreTime(const Player& player, const DictionaryRef& record, int64_t receivedAt, int64_t jumpSeconds);

} // namespace LocalServer
