/*
 * Pairs each member of the two furniture records with a snake_case name in `Fields`. The two
 * `Describe` functions work on pointers to members, not on a record's values, so they need no
 * existing record. A member becomes known to `Fields` only through its `Add` call, so a new member
 * in the header needs an entry here too.
 */
#include "game/equipment/records/equipment.h"

#include "game/equipment/records/equipment_attribute_unlock.h"
#include "runtime/fields.h"
#include "runtime/without_nulls.h"

namespace Pellory {

void PelloryEquipmentEquipability::Describe(Fields<PelloryEquipmentEquipability>& fields) {
    fields.Add("required_entity_type", &PelloryEquipmentEquipability::requiredEntityType)
        .Add("required_slot_id", &PelloryEquipmentEquipability::requiredSlotId);
}

// Most entries come in groups of three with the prefixes a, b and c. The members of a group share
// a type, so the compiler accepts a mix-up such as "b_xp_curve_id" with `aXpCurveId`. The two
// unlock dictionaries hold references and are added with `WithoutNulls`; `equipability` is a
// reference too, but is added plainly and starts as an empty object.
void Equipment::Describe(Fields<Equipment>& fields) {
    fields.Add("equipment_id", &Equipment::equipmentId)
        .Add("name", &Equipment::name)
        .Add("description", &Equipment::description)
        .Add("equipment_type", &Equipment::equipmentType)
        .Add("a_xp_curve_id", &Equipment::aXpCurveId)
        .Add("b_xp_curve_id", &Equipment::bXpCurveId)
        .Add("c_xp_curve_id", &Equipment::cXpCurveId)
        .Add("a_upgrade_track_id", &Equipment::aUpgradeTrackId)
        .Add("b_upgrade_track_id", &Equipment::bUpgradeTrackId)
        .Add("c_upgrade_track_id", &Equipment::cUpgradeTrackId)
        .Add("a_upgrade_cost_determinant", &Equipment::aUpgradeCostDeterminant)
        .Add("a_upgrade_cost_curve_id", &Equipment::aUpgradeCostCurveId)
        .Add("b_upgrade_cost_determinant", &Equipment::bUpgradeCostDeterminant)
        .Add("b_upgrade_cost_curve_id", &Equipment::bUpgradeCostCurveId)
        .Add("c_upgrade_cost_determinant", &Equipment::cUpgradeCostDeterminant)
        .Add("c_upgrade_cost_curve_id", &Equipment::cUpgradeCostCurveId)
        .Add("sell_value_curve_id", &Equipment::sellValueCurveId)
        .Add("sell_value_determinant_1d", &Equipment::sellValueDeterminant1D)
        .Add("sell_value_determinant_2d", &Equipment::sellValueDeterminant2D)
        .Add("base_style_id", &Equipment::baseStyleId)
        .Add("equipability", &Equipment::equipability)
        .Add("properties", &Equipment::properties)
        .Add("sort_order", &Equipment::sortOrder)
        .Add("active", &Equipment::active)
        .Add<WithoutNulls>("attribute_unlocks", &Equipment::attributeUnlocks)
        .Add<WithoutNulls>("static_attribute_unlocks", &Equipment::staticAttributeUnlocks);
}

} // namespace Pellory
