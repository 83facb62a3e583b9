/*
 * Builds the list of world tables, tying each member to its name strings and, where given, a merge
 * rule.
 */
#include "game/core/tables/tech_tree_table_access.h"

namespace Pellory {

std::vector<TechTreeTable> TechTreeTable::WorldTables() {
    // The strings of a row can differ, as in "buildings" and "building", so don't derive one from
    // another. Rows without a merge rule use the default of `TABLE`.
    return {
        TABLE(attributeCurves, "attribute_curves", "attribute_curve", "Attribute Curve", MergeRule::RemoveNullOrEmpty),
        TABLE(attributeGroupSets, "attribute_group_sets", "attribute_group_sets", "Attribute Group Sets",
              MergeRule::OneLevel),
        TABLE(attributes, "attributes", "attributes", "Attributes"),
        TABLE(buildings, "buildings", "building", "Building"),
        TABLE(clanChests, "clan_chests", "clan_chests", "Clan Chests"),
        TABLE(clanChestGroups, "clan_chest_groups", "clan_chest_groups", "Clan Chest Groups"),
        TABLE(competitions, "competitions", "competitions", "Competition"),
        TABLE(energy, "energy", "energy", "Energy"),
    };
}

} // namespace Pellory
