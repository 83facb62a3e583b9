#pragma once

#include "localserver/core/player.h"

namespace LocalServer {

/// Has the client play a conversation of `data/server/conversations.json`, once. Nothing changes while the player has
/// yet to hear it.
void OfferConversation(const Player& player, int conversationId);

} // namespace LocalServer
