#pragma once

#include "localserver/core/player.h"

namespace LocalServer {

/// Refuses the call if one of the players has blocked the other, or if `other` has deleted their account.
void RequireMayContact(const Player& player, const Player& other);

/// Sends the player's current name and avatar to everybody who has blocked them, for their list of blocked players.
void ShowToBlockers(const Player& player);

} // namespace LocalServer
