#pragma once

#include "localserver/core/player.h"

namespace LocalServer {

/// Uses up the ticket for a video that was to speed up that timer. Refuses one that is used or is for another.
void RedeemSpeedUpVideo(const Player& player, const std::string& ticketId, int timerType, int scopeId);

} // namespace LocalServer
