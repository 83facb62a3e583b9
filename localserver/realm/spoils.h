#pragma once

#include "localserver/core/reward.h"

namespace LocalServer {

/// How much of each resource attackers cannot take from the player's home.
int64_t ProtectedAmount(const Player& player);

// These functions take unprotected resources from the loser, in equal shares for the winners' marches. What a winner's
// hero cannot carry stays with the loser. The result is the "encounter_loot" of a report.

/// Takes a quarter of the unprotected resources at home, so that the loser can go on playing. Each winner also receives
/// some Status, which the loser does not lose.
ValueList ShareSpoils(const Player& loser, const std::vector<ValueDictionary>& winners);
/// Takes all unprotected resources that the loser's march carries.
ValueList ShareLootOf(const Player& loser, const ValueDictionary& march, const std::vector<ValueDictionary>& winners);

} // namespace LocalServer
