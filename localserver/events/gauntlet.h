#pragma once

#include "localserver/core/player.h"

namespace LocalServer {

/// Starts the bar quest and the first day's quests, and plans the other days.
void BeginGauntlet(const Player& player);

} // namespace LocalServer
