#pragma once

#include "localserver/core/player.h"

namespace LocalServer {

/// Removes the conversation between the two players, for both of them.
void ForgetConversation(const Player& player, const Player& other);

} // namespace LocalServer
