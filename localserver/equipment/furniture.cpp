#include "localserver/equipment/furniture.h"

#include "localserver/core/feature.h"
#include "localserver/core/world.h"
#include "runtime/format.h"
#include "runtime/text.h"

#include <algorithm>

namespace LocalServer {
namespace {

/// Answers with the furniture that is in use in another player's home. The answer consists of nested dictionaries.
/// Their keys are first an `EntityType`, then the id of the hero or the land, and then the id of the slot.
void GetFurnitureOfOther(Call& call) {
    const Player other(call.state, call.Int("target_user_id"));
    for (const auto& [id, piece] : other.Rows(piecesKey)) {
        if (piece.IsNull() || !IsInSlot(piece.AsDictionary()))
            continue;
        const DictionaryRef entities = DictionaryAt(call.answer, piece.Get("attached_entity_type").ToString());
        DictionaryAt(entities, piece.Get("attached_entity_id").ToString())
            .Set(piece.Get("attached_slot_id").AsText(),
                 DictionaryRef{{"equipment_id", piece.Get("equipment_id")},
                               {"style_id_override", piece.Get("style_id_override")}});
    }
}

void GrantFurniture(const Player& player, const Reward& reward) {
    for (int64_t count = 0; count < reward.amount; ++count)
        AddFurniture(player, reward.id);
}

/// Returns the id of the land whose room has this slot.
int LandWithSlot(const std::string& slotId) {
    for (const auto& [landId, row] : World::Table("land_equipment_slot_groups").AsDictionary()) {
        const Value& slots = World::Table("equipment_slot_groups").Get(row.Get("equipment_slot_group_id").AsText());
        if (!slots.Get(slotId).IsNull())
            return std::stoi(landId);
    }
    throw Refusal("Something went wrong with this furniture. Please restart the game and try again.");
}

const Value& SlotOf(EntityType type, int entityId, const std::string& slotId) {
    const Value& heroesOrLands = World::Table(type == EntityType::Hero ? "hero" : "land_equipment_slot_groups");
    const Value& group = heroesOrLands.Get(ToText(entityId)).Get("equipment_slot_group_id");
    return World::Table("equipment_slot_groups").Get(group.AsOrDefault<std::string>()).Get(slotId);
}

/// Returns the level of a room or a hero. 0 if the room isn't built yet or the player has not hired the hero.
int LevelOf(const Player& player, EntityType type, int entityId) {
    if (type == EntityType::Land)
        return player.Row("user_lands", entityId).Get("building_level").AsOrDefault<int>();
    const Value& hero = player.Row("user_heroes", entityId);
    return hero.Get("active").AsOr(false) ? hero.Get("level").As<int>() : 0;
}

/// Whether a row of the table "equip_eligibility_groups" applies to this piece. The row's conditions are about the
/// piece's level, tier and rarity.
bool AppliesTo(const Value& row, const DictionaryRef& piece) {
    return std::ranges::all_of(std::array{"a", "b", "c"}, [&](const std::string& track) {
        const Value& condition = row.Get("condition_" + track);
        const auto value = piece.At(track + "_progression").As<int>(),
                   comparedValue = row.Get(track + "_value").AsOrDefault<int>();
        return condition.IsNull() || (condition.AsText() == "LE" ? value <= comparedValue : value == comparedValue);
    });
}

/// Returns the amount of a bonus, which is an amount from a list * scale + addition. The piece's progress on the track
/// in "vector_2d", such as its rarity, selects the list, the scale and the addition. Its progress on the track in
/// "vector_1d", such as its level, selects the amount in this list.
int64_t AmountOfBonus(const DictionaryRef& piece, const Value& bonusRule, const std::string& curveId) {
    constexpr int64_t scaleOfOne = 10000;
    const auto progressOnTrack = [&](const Value& track) {
        return piece.At(ToLower(track.AsText()) + "_progression").ToString();
    };
    const std::string progressForList = progressOnTrack(bonusRule.Get("vector_2d")),
                      progressForAmount = progressOnTrack(bonusRule.Get("vector_1d"));
    const Value& listSettings = World::Table("equipment_attribute_2d_curves").Get(curveId).Get(progressForList);
    const Value& amounts =
        World::Table("equipment_attribute_1d_curves").Get(listSettings.Get("attribute_1d_curve_id").AsText());
    const auto amount = amounts.Get(progressForAmount).Get("value").As<int64_t>();
    return amount * listSettings.Get("scale").As<int64_t>() / scaleOfOne + listSettings.Get("addition").As<int64_t>();
}

/// Returns by how much the player's furniture increases an attribute. Only furniture in a slot counts. Leaves out
/// increases that count only for the hero who uses the piece.
float AttributeOfFurniture(const Player& player, const std::string& attribute) {
    int64_t sum = 0;
    for (const auto& [pieceId, piece] : player.Rows(piecesKey)) {
        if (piece.IsNull() || !IsInSlot(piece.AsDictionary()))
            continue;
        // Each rule names a cluster of bonuses. A cluster has at most one bonus for each attribute.
        for (const auto& [ruleId, bonusRule] : EquipmentRowIfStillInGame(piece.AsDictionary())
                                                   .Get("static_attribute_unlocks")
                                                   .AsOrDefault<DictionaryRef>()) {
            const Value& clusters = World::Table("equipment_attribute_clusters");
            const Value& bonus = clusters.Get(bonusRule.Get("attribute_cluster_id").AsText()).Get(attribute);
            if (bonus.Get("is_global").AsOr(false))
                sum += AmountOfBonus(piece.AsDictionary(), bonusRule, bonus.Get("attribute_curve_id").AsText());
        }
    }
    return static_cast<float>(sum);
}

const Feature feature([](Game& game) {
    game.AddAttributeSource(AttributeOfFurniture);
    game.AddMember({.key = piecesKey, .isSentByRow = true});
    game.AddReward(RewardType::Furniture, {.grant = GrantFurniture});
    game.AddCall("game/equipment/scout/scout_equipped_equipment", GetFurnitureOfOther);
});

} // namespace

DictionaryRef AddFurniture(const Player& player, int equipmentId) {
    const DictionaryRef pieces = player.Rows(piecesKey);
    int id = 1;
    for (const std::string& existingId : pieces.Keys())
        id = std::max(id, std::stoi(existingId) + 1);
    const DictionaryRef piece{{"instance_id", id},  {"equipment_id", equipmentId}, {"a_progression", 1},
                              {"b_progression", 1}, {"c_progression", 1},          {"active", true},
                              {"row_version", 1}};
    pieces.Set(ToText(id), piece);
    return piece;
}

DictionaryRef RequirePiece(const Call& call, const Player& player, int64_t instanceId) {
    const DictionaryRef piece = player.RequireRow(piecesKey, instanceId, "You no longer have this furniture.");
    if (!call.request.path.starts_with(Format("game/equipment/{0}/", EquipmentRowOf(piece).Get("equipment_type"))))
        throw Refusal("You can't use this furniture here. Choose another piece of furniture.");
    return piece;
}

const Value& EquipmentRowOf(const DictionaryRef& piece) {
    return World::RequireRow("equipment", piece.At("equipment_id").As<int>());
}

const Value& EquipmentRowIfStillInGame(const DictionaryRef& piece) {
    const Value& record = World::Table("equipment").Get(piece.At("equipment_id").ToString());
    return record.Get("active") == Value(true) ? record : Value::Null();
}

bool IsInSlot(const DictionaryRef& piece) {
    return !piece.Get("attached_slot_id").IsNull();
}

bool HasSlotAndLevelFor(const Player& player, EntityType type, int entityId, const std::string& slotId,
                        const DictionaryRef& piece) {
    const Value& slot = SlotOf(type, entityId, slotId);
    if (slot.IsNull())
        return false;
    const Value& rows = World::Table("equip_eligibility_groups").Get(slot.Get("equip_eligibility_group_id").AsText());
    return std::ranges::any_of(rows.AsList(), [&](const Value& row) {
        return AppliesTo(row, piece) && LevelOf(player, type, entityId) >= row.Get("equip_target_level").As<int>();
    });
}

void PlaceInRoom(const Player& player, const DictionaryRef& piece) {
    const std::string slotId = EquipmentRowOf(piece).Get("equipability").Get("required_slot_id").AsText();
    for (const auto& [id, other] : player.Rows(piecesKey)) {
        // Only one room has a slot with this id.
        if (other.Get("attached_slot_id") == Value(slotId))
            PutAway(other.AsDictionary());
    }
    const int landId = LandWithSlot(slotId);
    PlaceInRequiredSlot(piece, landId);
}

void PlaceInRequiredSlot(const DictionaryRef& piece, int heroOrLandId) {
    const Value& equipability = EquipmentRowOf(piece).Get("equipability");
    piece["attached_entity_type"] = equipability.Get("required_entity_type");
    piece["attached_entity_id"] = heroOrLandId;
    piece["attached_slot_id"] = equipability.Get("required_slot_id");
}

void PutAway(const DictionaryRef& piece) {
    for (const char* key : {"attached_entity_type", "attached_entity_id", "attached_slot_id"})
        piece[key] = nullptr;
}

} // namespace LocalServer
