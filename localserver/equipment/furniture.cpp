#include "localserver/equipment/furniture.h"

#include "localserver/core/feature.h"
#include "localserver/core/world.h"
#include "runtime/format.h"

namespace LocalServer {
namespace {

constexpr const char* piecesKey = "user_equipment_instances";

/// By entity type, entity and slot.
void ScoutEquipment(Call& call) {
    const Player other(call.state, call.Int("target_user_id"));
    for (const auto& [id, piece] : other.Rows(piecesKey)) {
        if (piece.Get("attached_slot_id").IsNull())
            continue;
        const ValueDictionary entities = DictionaryAt(call.answer, piece.Get("attached_entity_type").ToString());
        DictionaryAt(entities, piece.Get("attached_entity_id").ToString())
            .Set(piece.Get("attached_slot_id").AsText(), ValueDictionary{{"equipment_id", piece.Get("equipment_id")}});
    }
}

void GrantFurniture(const Player& player, const Reward& reward) {
    for (int64_t count = 0; count < reward.amount; ++count)
        AddPiece(player, reward.id);
}

/// The land whose room has that slot.
int LandWithSlot(const std::string& slotId) {
    for (const auto& [landId, row] : World::Table("land_equipment_slot_groups").AsDictionary()) {
        const Value& slots = World::Table("equipment_slot_groups").Get(row.Get("equipment_slot_group_id").AsText());
        if (!slots.Get(slotId).IsNull())
            return std::stoi(landId);
    }
    throw Refusal("No room has a place for that.");
}

void PutAway(const ValueDictionary& piece) {
    for (const char* key : {"attached_entity_type", "attached_entity_id", "attached_slot_id"})
        piece[key] = nullptr;
}

const Feature feature([](Game& game) {
    game.AddMember({.key = piecesKey});
    game.AddReward(RewardType::Furniture, {.grant = GrantFurniture});
    game.AddCall("game/equipment/scout/scout_equipped_equipment", ScoutEquipment);
});

} // namespace
ValueDictionary AddPiece(const Player& player, int equipmentId) {
    const ValueDictionary pieces = player.Rows(piecesKey);
    int id = 1;
    for (const std::string& other : pieces.Keys())
        id = std::max(id, std::stoi(other) + 1);
    const ValueDictionary piece{{"instance_id", id},  {"equipment_id", equipmentId}, {"a_progression", 1},
                                {"b_progression", 1}, {"c_progression", 1},          {"active", true},
                                {"row_version", 1}};
    pieces.Set(ToText(id), piece);
    return piece;
}

void PlaceInRoom(const Player& player, const ValueDictionary& piece) {
    const Value& fitting = World::Row("equipment", piece.At("equipment_id").As<int>()).Get("equipability");
    const std::string slotId = fitting.Get("required_slot_id").AsText();
    for (const auto& [id, other] : player.Rows(piecesKey)) {
        if (other.Get("attached_slot_id") == Value(slotId))
            PutAway(other.AsDictionary());
    }
    piece["attached_entity_type"] = fitting.Get("required_entity_type");
    piece["attached_entity_id"] = LandWithSlot(slotId);
    piece["attached_slot_id"] = slotId;
}

} // namespace LocalServer
