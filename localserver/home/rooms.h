#pragma once

#include "localserver/core/player.h"

namespace LocalServer {

/// Returns the prerequisites for upgrading a room to a level. `stats` is the row for this level in the building's
/// "stats".
const Value& PrerequisitesOfRoom(const Value& stats, int level);

/// Returns the id of the player's first bedroom in which no hero lives, or null.
Value FindFreeBedroom(const Player& player);
/// Makes sure that there is a free bedroom for each hired hero who has none. For this, it adds bedrooms even if the
/// player doesn't meet their prerequisites yet.
void AddMissingBedrooms(const Player& player);

/// Sets the level of a room, and unlocks what depends on it. This costs the player nothing.
void SetRoomLevel(const Player& player, int landId, int level);

} // namespace LocalServer
