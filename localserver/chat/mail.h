#pragma once

#include "localserver/core/player.h"

namespace LocalServer {

/// From one who lives in the player's home.
void SendMail(const Player& player, const std::string& sender, const std::string& subject, const std::string& message);

} // namespace LocalServer
