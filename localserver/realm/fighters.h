#pragma once

#include "localserver/realm/encounters.h"

namespace LocalServer {

// Who takes part in a fight, with what they bring.

Party PartyOf(const Player& player, Side side, const std::vector<ValueDictionary>& heroes);
Party RivalsAt(const ValueDictionary& site);

} // namespace LocalServer
