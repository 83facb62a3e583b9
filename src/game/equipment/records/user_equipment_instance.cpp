/*
 * Pairs the members of the player's furniture records with field names. The packet contains full
 * `UserEquipmentInstance` objects, while the look of another player's piece has a smaller record
 * of its own.
 */
#include "game/equipment/records/user_equipment_instance.h"

#include "game/equipment/records/equipment_style.h"
#include "runtime/fields.h"

namespace Pellory {

// `isOnlyLookKnown` isn't in this list, so it has no field name and keeps its default of false
// until code sets it. The entity type and id are optional, but an unequipped piece is recognized
// by its slot id as well, which is then empty.
void UserEquipmentInstance::Describe(Fields<UserEquipmentInstance>& fields) {
    fields.Add("instance_id", &UserEquipmentInstance::instanceId)
        .Add("equipment_id", &UserEquipmentInstance::equipmentId)
        .Add("a_progression", &UserEquipmentInstance::aProgression)
        .Add("b_progression", &UserEquipmentInstance::bProgression)
        .Add("c_progression", &UserEquipmentInstance::cProgression)
        .Add("a_xp", &UserEquipmentInstance::aXP)
        .Add("b_xp", &UserEquipmentInstance::bXP)
        .Add("c_xp", &UserEquipmentInstance::cXP)
        .Add("attached_entity_type", &UserEquipmentInstance::attachedEntityType)
        .Add("attached_entity_id", &UserEquipmentInstance::attachedEntityId)
        .Add("attached_slot_id", &UserEquipmentInstance::attachedSlotId)
        .Add("style_id_override", &UserEquipmentInstance::styleIdOverride)
        .Add("active", &UserEquipmentInstance::active)
        .Add("row_version", &UserEquipmentInstance::rowVersion);
}

void UserEquipmentAttributeUnlock::Describe(Fields<UserEquipmentAttributeUnlock>& fields) {
    fields.Add("attribute_unlock_id", &UserEquipmentAttributeUnlock::attributeUnlockId)
        .Add("pool_item_id", &UserEquipmentAttributeUnlock::poolItemId)
        .Add("active", &UserEquipmentAttributeUnlock::active)
        .Add("row_version", &UserEquipmentAttributeUnlock::rowVersion);
}

// There is no instance id, progression or attached slot here, so code that gets such a record
// can't work out a level or find the piece's slot from it.
void UserEquipmentInstanceVisualOnly::Describe(Fields<UserEquipmentInstanceVisualOnly>& fields) {
    fields.Add("equipment_id", &UserEquipmentInstanceVisualOnly::equipmentId)
        .Add("style_id_override", &UserEquipmentInstanceVisualOnly::styleIdOverride)
        .Add("style_settings", &UserEquipmentInstanceVisualOnly::styleSettings);
}

void UserEquipmentStatePacket::Describe(Fields<UserEquipmentStatePacket>& fields) {
    fields.Add("user_equipment_instances", &UserEquipmentStatePacket::userEquipmentInstances);
}

} // namespace Pellory
