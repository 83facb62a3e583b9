#pragma once

#include "localserver/realm/encounters.h"

namespace LocalServer {

// Who takes part in a fight, with what they bring.

Party PartyOf(const Player& player, Side side, const std::vector<ValueDictionary>& heroes);
Party RivalsAt(const ValueDictionary& site);

/// What all heroes of the player could bring together.
int64_t PowerOf(const Player& player);

} // namespace LocalServer
