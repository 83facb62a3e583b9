#pragma once

#include "localserver/core/player.h"

namespace LocalServer {

/// What must be met before a room reaches a level, whose row of the building's "stats" is given.
const Value& PrerequisitesOfRoom(const Value& stats, int level);

/// The id of the first open bedroom in which nobody lives, or null.
Value FreeBedroom(const Player& player);
/// Opens one for everybody who has none, ahead of its time if need be.
void MakeRoom(const Player& player);

/// Brings a room to a level, with all that this opens. Charges nothing.
void SetRoomLevel(const Player& player, int landId, int level);

} // namespace LocalServer
