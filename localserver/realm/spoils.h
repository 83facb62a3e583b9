#pragma once

#include "localserver/core/reward.h"

namespace LocalServer {

/// Returns how much of each resource in the player's home is protected from attackers.
int64_t ProtectedAmount(const Player& player);

// The next two functions take unprotected resources from the loser, and divide them equally among the winners' marches.
// If a share is more than the winner's hero can carry, the loser keeps the rest.

/// Takes up to a quarter of the unprotected resources at the loser's home, so that the loser can go on playing. Each
/// winner also receives some Status, which the loser does not lose. Returns what each player has won or lost, for the
/// report of the fight.
ListRef LootHome(const Player& loser, const std::vector<DictionaryRef>& winningMarches);
/// Takes unprotected resources that the loser's march carries, and divides them among the winners. Returns what each
/// player has won or lost, for the report of the fight.
ListRef LootMarch(const Player& loser, const DictionaryRef& march, const std::vector<DictionaryRef>& winningMarches);

} // namespace LocalServer
