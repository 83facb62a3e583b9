#pragma once

#include "localserver/core/player.h"

namespace LocalServer {

/// As if the player had been through all of it.
void CompleteTutorial(const Player& player);
/// What a newcomer is led through.
bool HasCompletedTutorial(const Player& player);

} // namespace LocalServer
