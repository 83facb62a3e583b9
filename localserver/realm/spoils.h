#pragma once

#include "localserver/core/reward.h"

namespace LocalServer {

/// How much of each resource nobody can take from the player's home.
int64_t ProtectedAmount(const Player& player);
/// Takes what is left open at the loser's home, and shares it out evenly. Returns it as the "encounter_loot" of a
/// report.
ValueList ShareSpoils(const Player& loser, const std::vector<Player>& winners);

} // namespace LocalServer
