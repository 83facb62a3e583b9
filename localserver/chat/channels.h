#pragma once

#include "localserver/core/player.h"

namespace LocalServer {

enum class Departure { Left, Kicked };

// What a crew's chat says by itself, to all who are in the crew.
void AnnounceJoin(const Player& member);
/// Once the player is out of the crew.
void AnnounceDeparture(const Player& player, int crewId, Departure departure);

/// A crew's chat ends with the crew.
void ForgetCrewChat(State& state, int crewId);

} // namespace LocalServer
