#pragma once

#include "localserver/core/player.h"

namespace LocalServer {

enum class Departure { Left, Kicked };

/// Announces in the crew's chat that this player has joined.
void AnnounceJoin(const Player& member);
/// Announces in the crew's chat that this player has left. Must be called after the player has left the crew.
void AnnounceDeparture(const Player& player, int crewId, Departure departure);

/// Removes the chat of a crew that is being disbanded.
void ForgetCrewChat(State& state, int crewId);

} // namespace LocalServer
