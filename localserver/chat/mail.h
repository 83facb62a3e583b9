#pragma once

#include "localserver/core/player.h"

namespace LocalServer {

/// Sends a letter to the player. `sender` is the name of a character who lives in the player's home.
void SendMail(const Player& player, const std::string& sender, const std::string& subject, const std::string& message);
/// Sends a letter that lists rewards which the player has already received. `occasion` is the first sentence of the
/// letter, such as "The contest is over, and we did well!".
void SendRewardMail(const Player& player, const std::string& subject, const std::string& occasion,
                    const ListRef& rewards);

} // namespace LocalServer
