#include "localserver/core/feature.h"
#include "localserver/equipment/furniture.h"
#include "localserver/home/production.h"

// Puts furniture into the slots of heroes and rooms, and takes it out again.

namespace LocalServer {
namespace {

struct Slot {
    explicit Slot(const Call& call)
        : entityType(call.Has("hero_type") ? EntityType::Hero : EntityType::Land),
          entityId(call.Int(entityType == EntityType::Hero ? "hero_type" : "land_id")), id(call.Text("slot_id")) {}

    bool Holds(const Value& piece) const {
        return piece.Get("attached_entity_type") == Value(entityType) &&
               piece.Get("attached_entity_id") == Value(entityId) && piece.Get("attached_slot_id") == Value(id);
    }

    /// Whether the slot belongs to a hero or to a room, and the hero's type or the land's id.
    EntityType entityType;
    int entityId;
    std::string id;
};

/// Returns one of the player's pieces of furniture. Refuses the call if the piece is in use, since it must be put away
/// first.
DictionaryRef RequireFreePiece(const Call& call, const Player& player, int64_t instanceId) {
    const DictionaryRef piece = RequirePiece(call, player, instanceId);
    if (IsInSlot(piece))
        throw Refusal("This furniture is already in use. Put it away first.");
    return piece;
}

void PlaceInSlot(const Player& player, const DictionaryRef& piece, const Slot& slot) {
    const Value& equipability = EquipmentRowIfStillInGame(piece).Get("equipability");
    if (equipability.Get("required_entity_type") != Value(slot.entityType) ||
        equipability.Get("required_slot_id") != Value(slot.id))
        throw Refusal("This furniture doesn't fit into this slot. Choose another piece of furniture.");
    if (!HasSlotAndLevelFor(player, slot.entityType, slot.entityId, slot.id, piece))
        throw Refusal(slot.entityType == EntityType::Hero ? "This Razeze needs a higher level for this furniture."
                                                          : "This room needs a higher level for this furniture.");
    for (const auto& [id, other] : player.Rows(piecesKey)) {
        if (slot.Holds(other))
            throw Refusal("There's already furniture in this slot. Put that furniture away first.");
    }
    piece["attached_entity_type"] = slot.entityType;
    piece["attached_entity_id"] = slot.entityId;
    piece["attached_slot_id"] = slot.id;
    // Furniture can increase how much the rooms produce.
    UpdateProduction(player);
}

void Equip(Call& call, const Player& player) {
    PlaceInSlot(player, RequireFreePiece(call, player, call.Long("user_equipment_instance_id")), Slot(call));
}

void Unequip(Call& call, const Player& player) {
    PutAway(RequirePiece(call, player, call.Long("user_equipment_instance_id")));
    UpdateProduction(player);
}

void EquipReplace(Call& call, const Player& player) {
    const Slot slot(call);
    const DictionaryRef replaced = RequirePiece(call, player, call.Long("user_equipment_replacee_instance_id"));
    if (!slot.Holds(replaced))
        throw Refusal("The furniture in this slot has changed. Please try again.");
    const DictionaryRef replacement = RequireFreePiece(call, player, call.Long("user_equipment_replacer_instance_id"));
    PutAway(replaced);
    PlaceInSlot(player, replacement, slot);
}

const Feature feature([](Game& game) {
    for (const std::string path : {"game/equipment/land/", "game/equipment/hero/"}) {
        game.AddCall(path + "equip", Equip);
        game.AddCall(path + "unequip", Unequip);
        game.AddCall(path + "equip_replace", EquipReplace);
    }
});

} // namespace
} // namespace LocalServer
