/*
 * Pairs the members of the furniture style records with field names. A `PelloryEquipmentStyle`
 * refers to two nested records, its details and its compatibility, which have their own lists
 * here.
 */
#include "game/equipment/records/equipment_style.h"

#include "runtime/fields.h"

namespace Pellory {

void PelloryEquipmentStyleDetails::Describe(Fields<PelloryEquipmentStyleDetails>& fields) {
    fields.Add("asset_name", &PelloryEquipmentStyleDetails::assetName)
        .Add("prefab_asset_name", &PelloryEquipmentStyleDetails::prefabAssetName)
        .Add("display_properties", &PelloryEquipmentStyleDetails::displayProperties);
}

// Both members are optional, so a style can leave the entity type, the slot or both unspecified.
void PelloryEquipmentStyleCompatibility::Describe(Fields<PelloryEquipmentStyleCompatibility>& fields) {
    fields.Add("required_entity_type", &PelloryEquipmentStyleCompatibility::requiredEntityType)
        .Add("required_slot_id", &PelloryEquipmentStyleCompatibility::requiredSlotId);
}

// "style" is the nested details record, whereas "style_id" is the id.
void PelloryEquipmentStyle::Describe(Fields<PelloryEquipmentStyle>& fields) {
    fields.Add("style_id", &PelloryEquipmentStyle::styleId)
        .Add("active", &PelloryEquipmentStyle::active)
        .Add("style", &PelloryEquipmentStyle::style)
        .Add("compatibility", &PelloryEquipmentStyle::compatibility);
}

} // namespace Pellory
