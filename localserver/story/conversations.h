#pragma once

#include "localserver/core/player.h"

namespace LocalServer {

/// Has the client play a conversation of `data/server/conversations.json`, once. Nothing changes while the player has
/// yet to hear it. False when there is nothing to say to them.
bool OfferConversation(const Player& player, int conversationId);
/// What is still to be heard leaves out what the player has done meanwhile.
void ReviseConversations(const Player& player);
bool HasSomethingToHear(const Player& player);

} // namespace LocalServer
