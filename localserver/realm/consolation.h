#pragma once

#include "localserver/core/player.h"

namespace LocalServer {

/// For whoever was beaten at home: an hour's peace, and a letter about who took what, what would have helped, and where
/// they live.
void ConsoleLoser(const Player& loser, const Value& report);

} // namespace LocalServer
