#pragma once

#include "localserver/core/player.h"

namespace LocalServer {

// These functions return the data of a player that others can see. The records have the form in which answers contain
// them.

/// Returns the player's "user" record together with their crew, their power, their world and the level of their Living
/// Room.
DictionaryRef ProfileOf(const Player& player);
/// Returns the player's profile, their crew membership, and their line on the leaderboard of players.
DictionaryRef FullProfileOf(const Player& player);

/// Returns a copy of `rowsByUserId` in which each row also has the current name and picture of its player. A row is
/// null if it was null before, or if the player's account was deleted.
Value RowsWithUsers(State& state, const Value& rowsByUserId);

/// Returns the player's status, by which players are ranked. It is the resource "Status" that the player has earned,
/// plus what their rooms, furniture, heroes and other sources add.
int64_t StatusOf(const Player& player);

/// Whether the player's account was deleted.
bool HasDeletedAccount(const Player& player);

/// Whether the player's client is connected. Always true for a neighbour.
bool IsOnline(const Player& player);
/// Returns when the player was last seen, in Unix seconds: the current time if they are online, and otherwise the time
/// of their last login. Null for a player who has never logged in.
Value LastSeen(const Player& player);

} // namespace LocalServer
