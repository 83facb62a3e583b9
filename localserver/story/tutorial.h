#pragma once

#include "localserver/core/player.h"

namespace LocalServer {

/// Ends the tutorial stages that point at something which the player has already done.
void EndNeedlessTutorialStages(const Player& player);
/// Marks all stages of the tutorial as completed.
void CompleteTutorial(const Player& player);
/// Whether the player has completed the tutorial for new players.
bool HasCompletedTutorial(const Player& player);

} // namespace LocalServer
