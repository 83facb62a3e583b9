#pragma once

#include "localserver/core/player.h"

namespace LocalServer {

// What others see of a player, in the form that answers carry.

/// The name, the picture, the crew's tag, the power and the Living Room's level.
ValueDictionary ProfileOf(const Player& player);
/// The profile with the membership and the place among all players.
ValueDictionary FullProfileOf(const Player& player);

/// Completes rows by the ids of players with the names and pictures that these have by now. Who has left for good has
/// none.
Value WithUsers(State& state, const Value& rows);

/// The followers, and the influence that rooms, furniture and heroes bring.
int64_t StatusOf(const Player& player);

/// For good, by having the account deleted.
bool HasLeft(const Player& player);

/// Neighbours always are.
bool IsOnline(const Player& player);
/// In Unix seconds, and null for one who has never been here.
Value LastSeen(const Player& player);

} // namespace LocalServer
