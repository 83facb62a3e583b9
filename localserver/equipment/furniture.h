#pragma once

#include "localserver/core/player.h"

namespace LocalServer {

/// A new piece, which stands in no room yet. Returns its record.
ValueDictionary AddPiece(const Player& player, int equipmentId);

/// Puts a piece of a main room into its slot there. Whatever stood in it is put away.
void PlaceInRoom(const Player& player, const ValueDictionary& piece);

} // namespace LocalServer
