#pragma once

#include "localserver/core/player.h"

namespace LocalServer {

/// Offers the player a conversation of `data/server/conversations.json`. Does nothing if the conversation is already
/// waiting to be played. Returns false if the player would hear no lines, for example because they don't meet the
/// prerequisites.
bool OfferConversation(const Player& player, int conversationId);
/// Updates the conversations that the player has not heard yet. Their lines can have prerequisites, which the player
/// may have met in the meantime. Removes conversations that have no lines left.
void UpdateConversations(const Player& player);
bool HasWaitingConversation(const Player& player);

} // namespace LocalServer
