/*
 * Describes the equipment tables of the configuration. Each entry connects a member of the tables
 * with its key, its code and a readable name, and some also choose a merge rule. The result is a
 * plain list, so adding a table here means adding one entry.
 */
#include "game/core/tables/tech_tree_table_access.h"

namespace Pellory {

// Builds a new vector on each call, with the tables in the order written below.
std::vector<TechTreeTable> TechTreeTable::EquipmentTables() {
    // The key and the code are equal except for `equipmentStyles`, which has the key
    // "equipment_styles" but the code "equipment_style", so don't use one in place of the other.
    // The two tables of upgrade costs share one name, and only their keys and codes tell them
    // apart. Three entries name `MergeRule::RemoveNullOrEmpty`.
    return {
        TABLE(equipmentAttribute1dCurves, "equipment_attribute_1d_curves", "equipment_attribute_1d_curves",
              "Equipment Attribute 1d Curves"),
        TABLE(equipmentAttribute2dCurves, "equipment_attribute_2d_curves", "equipment_attribute_2d_curves",
              "Equipment Attribute 2d Curves"),
        TABLE(equipmentAttributePools, "equipment_attribute_pools", "equipment_attribute_pools",
              "Equipment Attribute Pools"),
        TABLE(equipmentAttributeClusters, "equipment_attribute_clusters", "equipment_attribute_clusters",
              "Equipment Attribute Clusters"),
        TABLE(equipmentProducts, "equipment_products", "equipment_products", "Equipment Products"),
        TABLE(equipmentSellValue1dCurves, "equipment_sell_value_1d_curves", "equipment_sell_value_1d_curves",
              "Equipment Sell Value 1d Curves", MergeRule::RemoveNullOrEmpty),
        TABLE(equipmentSellValue2dCurves, "equipment_sell_value_2d_curves", "equipment_sell_value_2d_curves",
              "Equipment Sell Value 2d Curves"),
        TABLE(equipmentSlotGroups, "equipment_slot_groups", "equipment_slot_groups", "Equipment Slot Groups"),
        TABLE(equipEligibilityGroups, "equip_eligibility_groups", "equip_eligibility_groups",
              "Equip Eligibility Groups", MergeRule::RemoveNullOrEmpty),
        TABLE(equipmentStyles, "equipment_styles", "equipment_style", "Equipment Style"),
        TABLE(equipmentUpgradeCost1dCurves, "equipment_upgrade_cost_1d_curves", "equipment_upgrade_cost_1d_curves",
              "Equipment Upgrade Costs", MergeRule::RemoveNullOrEmpty),
        TABLE(equipmentUpgradeCost2dCurves, "equipment_upgrade_cost_2d_curves", "equipment_upgrade_cost_2d_curves",
              "Equipment Upgrade Costs"),
        TABLE(equipmentUpgradeTracks, "equipment_upgrade_tracks", "equipment_upgrade_tracks",
              "Equipment Upgrade Tracks"),
        TABLE(equipment, "equipment", "equipment", "Equipment"),
        TABLE(equipmentXpCurves, "equipment_xp_curves", "equipment_xp_curves", "Equipment Xp Curves"),
    };
}

} // namespace Pellory
