#pragma once

#include "localserver/core/reward.h"

namespace LocalServer {

/// How much of each resource nobody can take from the player's home.
int64_t ProtectedAmount(const Player& player);

// These take what is not protected, and share it out evenly. They return it as the "encounter_loot" of a report.

ValueList ShareSpoils(const Player& loser, const std::vector<Player>& winners);
/// Of what a march carries.
ValueList ShareLootOf(const Player& loser, const ValueDictionary& march, const std::vector<Player>& winners);

} // namespace LocalServer
