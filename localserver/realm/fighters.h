#pragma once

#include "localserver/realm/encounters.h"

namespace LocalServer {

// Makes the parties of an encounter out of players' heroes and out of rivals.

Party PartyOf(const Player& player, Side side, const std::vector<ValueDictionary>& heroes);
Party RivalsAt(const ValueDictionary& site);

/// The sum of all fighting stats of the player's heroes, including their skills.
int64_t PowerOf(const Player& player);

} // namespace LocalServer
