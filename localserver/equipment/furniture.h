#pragma once

#include "localserver/core/call.h"

namespace LocalServer {

enum class EntityType { Hero = 1, Land = 2 };

constexpr const char* piecesKey = "user_equipment_instances";

/// Gives the player a new piece of furniture, and returns its record. The piece isn't placed anywhere yet.
DictionaryRef AddFurniture(const Player& player, int equipmentId);

/// Returns one of the player's pieces of furniture. Refuses the call if the player doesn't have it. Also refuses if the
/// piece is for rooms but the call's path is for heroes, or the other way round.
DictionaryRef RequirePiece(const Call& call, const Player& player, int64_t instanceId);
/// Returns the piece's row in the table "equipment", even if it is inactive. Refuses the call if there is no such row.
const Value& EquipmentRowOf(const DictionaryRef& piece);
/// Returns the piece's row in the table "equipment". Null if an update has removed this row or made it inactive. Then
/// the piece increases no attributes.
const Value& EquipmentRowIfStillInGame(const DictionaryRef& piece);

bool IsInSlot(const DictionaryRef& piece);
/// Whether this hero or room has that slot, and a level that is high enough for the piece.
bool HasSlotAndLevelFor(const Player& player, EntityType type, int entityId, const std::string& slotId,
                        const DictionaryRef& piece);

/// Puts a piece of furniture for rooms into its slot. A piece that is already there is put away.
void PlaceInRoom(const Player& player, const DictionaryRef& piece);
/// Puts a piece of furniture into its slot of a hero or a room. `heroOrLandId` is the hero's type or the land's id. The
/// slot must be empty.
void PlaceInRequiredSlot(const DictionaryRef& piece, int heroOrLandId);
void PutAway(const DictionaryRef& piece);

} // namespace LocalServer
