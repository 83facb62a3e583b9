#pragma once

#include "localserver/core/player.h"

namespace LocalServer {

/// Unlocks all novelties whose prerequisites the player meets, without any conversation.
void UnlockDueNovelties(const Player& player);
/// Whether the player has unlocked the novelty and has heard the conversation that introduces it. Returns false while
/// any conversation waits to be played, even if it is about something else.
bool IsIntroduced(const Player& player, int noveltyId);

} // namespace LocalServer
