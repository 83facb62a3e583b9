#pragma once

#include "localserver/core/player.h"

namespace LocalServer {

/// A player's energy of one type, with what has grown by now. The interval that has begun keeps running.
ValueDictionary SettledEnergy(const Player& player, int type);

} // namespace LocalServer
