/*
 * Supplies the entries of `TechTreeTable` for interiors, items, land, lobbies, PvE, requirements
 * and resources. Each entry names the `TechTree` member that holds the content and adds its
 * identifying texts and its label.
 */
#include "game/core/tables/tech_tree_table_access.h"

namespace Pellory {

std::vector<TechTreeTable> TechTreeTable::PlaceTables() {
    // Singular and plural matter in the two identifiers: `pves` has `pves` and `pve`, and
    // `resourceNodes` has `resource_nodes` and `resource_node`, but `pveHeroes` has `pve_hero` for
    // both. Only `interiorTags` passes a merge rule.
    return {
        TABLE(interiorMappings, "interior_mappings", "interior_mappings", "Interior Mapping"),
        TABLE(interiorMappingsV2, "interior_mappings_v2", "interior_mappings_v2", "Interior Mapping v2"),
        TABLE(interiorTags, "interior_tags", "interior_tags", "Interior Tags", MergeRule::RemoveNullOrEmpty),
        TABLE(inventoryCategories, "inventory_categories", "inventory_categories", "Inventory Categories"),
        TABLE(items, "items", "item", "Item"),
        TABLE(landDetails, "", "land_details", "Land Details"),
        TABLE(landEquipmentSlotGroups, "land_equipment_slot_groups", "land_equipment_slot_groups",
              "Land Equipment Slot Groups"),
        TABLE(lobbies, "lobbies", "lobbies", "Lobbies"),
        TABLE(pveHeroStats, "pve_hero_stats", "pve_hero_stat", "PVE Razeze Stat"),
        TABLE(pveHeroes, "pve_hero", "pve_hero", "PVE Razeze"),
        TABLE(pves, "pves", "pve", "City PvE"),
        TABLE(requirementCategories, "requirement_categories", "requirement_categories", "Requirement Categories"),
        TABLE(requirements, "requirements", "requirement", "Requirement"),
        TABLE(resourceInfos, "resource_infos", "resource_infos", "Resource Information"),
        TABLE(resourceNodes, "resource_nodes", "resource_node", "Resource Node"),
    };
}

} // namespace Pellory
