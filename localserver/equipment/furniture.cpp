#include "localserver/core/feature.h"

namespace LocalServer {
namespace {

/// By entity type, entity and slot.
void ScoutEquipment(Call& call) {
    const Player other(call.state, call.Int("target_user_id"));
    for (const auto& [id, piece] : other.Rows("user_equipment_instances")) {
        if (piece.Get("attached_slot_id").IsNull())
            continue;
        const ValueDictionary entities = DictionaryAt(call.answer, piece.Get("attached_entity_type").ToString());
        DictionaryAt(entities, piece.Get("attached_entity_id").ToString())
            .Set(piece.Get("attached_slot_id").AsText(), ValueDictionary{{"equipment_id", piece.Get("equipment_id")}});
    }
}

const Feature feature([](Game& game) {
    game.AddMember({.key = "user_equipment_instances"});
    game.AddCall("game/equipment/scout/scout_equipped_equipment", ScoutEquipment);
});

} // namespace
} // namespace LocalServer
