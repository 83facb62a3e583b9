#pragma once

#include "localserver/core/call.h"

namespace LocalServer {

enum class EntityType { Hero = 1, Land = 2 };

constexpr const char* piecesKey = "user_equipment_instances";

/// A new piece, which stands in no room yet. Returns its record.
ValueDictionary AddPiece(const Player& player, int equipmentId);

/// One of the player's own. Refuses the call when there is none, or when the call's path is for the other type.
ValueDictionary RequirePiece(const Call& call, const Player& player, int64_t instanceId);
/// What the catalogue says about the piece.
const Value& RecordOf(const ValueDictionary& piece);
/// The same for all that it could be of use for. Null once its kind has been withdrawn, since it then counts for
/// nothing.
const Value& UsesOf(const ValueDictionary& piece);

bool IsWorn(const ValueDictionary& piece);
/// Whether the slot is one of the wearer's, whose level is high enough for the piece.
bool MayWear(const Player& player, EntityType type, int entityId, const std::string& slotId,
             const ValueDictionary& piece);

/// Puts a piece of a main room into its slot there. Whatever stood in it is put away.
void PlaceInRoom(const Player& player, const ValueDictionary& piece);
/// Puts it into its slot of that hero or room, where nothing stands yet.
void PlaceWith(const ValueDictionary& piece, int wearerId);
void PutAway(const ValueDictionary& piece);

} // namespace LocalServer
