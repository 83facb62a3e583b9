#pragma once

#include "localserver/core/player.h"

namespace LocalServer {

/// Uses up the player's ticket for a video that speeds up a timer. Refuses the call if the ticket was already used, has
/// expired, or is for something else.
void UseUpSpeedUpTicket(const Player& player, const std::string& ticketId, int timerType, int timerSubjectId);

} // namespace LocalServer
