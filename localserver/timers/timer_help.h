#pragma once

#include "localserver/core/player.h"

namespace LocalServer {

/// What the player's crew asks each other for, by the key of the timer. All in the crew are told of a change. Without a
/// crew nothing is kept.
ValueDictionary HelpRequestsAround(const Player& player);

/// For one who is about to leave the crew.
void LeaveTimerHelp(const Player& player);

} // namespace LocalServer
