/*
 * Ties the key of each table field to the member that holds it, for buildings and for their
 * levels.
 */
#include "game/home/records/building.h"

#include "runtime/fields.h"
#include "runtime/without_nulls.h"

namespace Pellory {

void BuildingStats::Describe(Fields<BuildingStats>& fields) {
    // The strings are the keys of the data and must match it, even if a member is renamed. A new
    // member also needs an entry here, or `Fields` won't know it. `attributes` stays a map by
    // name, in which other code looks up single values, as `UserLandStateExtension` does for the
    // status.
    fields.Add("name", &BuildingStats::name)
        .Add("asset_name", &BuildingStats::assetName)
        .Add("description_text", &BuildingStats::descriptionText)
        .Add("upgrade_text", &BuildingStats::upgradeText)
        .Add("destroy_text", &BuildingStats::destroyText)
        .Add("cost_res1", &BuildingStats::costRes1)
        .Add("cost_res2", &BuildingStats::costRes2)
        .Add("cost_res3", &BuildingStats::costRes3)
        .Add("cost_res4", &BuildingStats::costRes4)
        .Add("cost_counter_unit", &BuildingStats::costCounterUnit)
        .Add("build_time", &BuildingStats::buildTime)
        .Add("can_destroy", &BuildingStats::canDestroy)
        .Add("destroy_cost_res1", &BuildingStats::destroyCostRes1)
        .Add("destroy_cost_res2", &BuildingStats::destroyCostRes2)
        .Add("destroy_cost_res3", &BuildingStats::destroyCostRes3)
        .Add("destroy_cost_res4", &BuildingStats::destroyCostRes4)
        .Add("destroy_cost_counter_unit", &BuildingStats::destroyCostCounterUnit)
        .Add("destroy_time", &BuildingStats::destroyTime)
        .Add("level_requirement_id", &BuildingStats::levelRequirementId)
        .Add("count_requirement_id", &BuildingStats::countRequirementId)
        .Add("attributes", &BuildingStats::attributes);
}

void Building::Describe(Fields<Building>& fields) {
    // The levels are references, which can be null, so `stats` goes through `WithoutNulls` to keep
    // null levels out of the map.
    fields.Add("id", &Building::id)
        .Add("name", &Building::name)
        .Add("description", &Building::description)
        .Add("type", &Building::type)
        .Add("sort_type", &Building::sortType)
        .Add("active", &Building::active)
        .Add<WithoutNulls>("stats", &Building::stats);
}

} // namespace Pellory
