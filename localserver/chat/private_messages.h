#pragma once

#include "localserver/core/player.h"

namespace LocalServer {

/// Takes what the two have written to each other from both.
void ForgetConversation(const Player& player, const Player& other);

} // namespace LocalServer
