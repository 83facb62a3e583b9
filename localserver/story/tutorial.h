#pragma once

#include "localserver/core/player.h"

namespace LocalServer {

/// Ends what points at something that the player has done meanwhile, perhaps without its hand.
void ReviseTutorial(const Player& player);
/// As if the player had been through all of it.
void CompleteTutorial(const Player& player);
/// What a newcomer is led through.
bool HasCompletedTutorial(const Player& player);

} // namespace LocalServer
