#pragma once

#include "localserver/core/player.h"

namespace LocalServer {

/// From one who lives in the player's home.
void SendMail(const Player& player, const std::string& sender, const std::string& subject, const std::string& message);
/// Says what the player has been given without collecting it, and on which occasion.
void SendRewardMail(const Player& player, const std::string& subject, const std::string& occasion,
                    const ValueList& rewards);

} // namespace LocalServer
