#pragma once

#include "localserver/core/player.h"

namespace LocalServer {

/// Makes the client play a conversation of `data/server/conversations.json` once. Does nothing if the conversation is
/// already waiting to be played. Returns false if there is no such conversation, or if the player doesn't meet the
/// prerequisites.
bool OfferConversation(const Player& player, int conversationId);
/// Updates the conversations that the player has not heard yet. Their lines can have prerequisites, which the player
/// may have met in the meantime. Removes conversations that have no lines left.
void UpdateConversations(const Player& player);
bool HasWaitingConversation(const Player& player);

} // namespace LocalServer
