#pragma once

#include "localserver/realm/encounters.h"

namespace LocalServer {

// The next two functions make the parties of an encounter from players' heroes and from rivals.

Party PartyOf(const Player& player, Side side, const std::vector<DictionaryRef>& heroes);
Party RivalsAt(const DictionaryRef& site);

/// Returns the sum of all `fightStats` of the player's own heroes, including the effects of the heroes' skills. Allies
/// don't count.
int64_t PowerOf(const Player& player);

} // namespace LocalServer
