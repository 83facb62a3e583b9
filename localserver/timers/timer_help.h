#pragma once

#include "localserver/core/player.h"

namespace LocalServer {

/// Returns the requests for help with timers in the player's crew. Each key consists of the ids of the player and the
/// timer. A withdrawn request is null. If the caller changes this dictionary, all members of the crew receive the
/// changes. If the player has no crew, returns an empty dictionary that isn't saved.
DictionaryRef HelpRequestsInCrewOf(const Player& player);

/// Withdraws the player's requests for help, and removes the crew's requests from the player's client. Must be called
/// before the player leaves the crew.
void RemoveTimerHelpRequests(const Player& player);

} // namespace LocalServer
