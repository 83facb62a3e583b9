#pragma once

#include "localserver/core/player.h"

namespace LocalServer {

/// Whatever neighbours have earned, lost or spent, there is always as much to live on, and to be taken from them.
void BalanceSavings(const Player& neighbour);

} // namespace LocalServer
