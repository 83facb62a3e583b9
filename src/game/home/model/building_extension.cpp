/*
 * Derives names, build times and prerequisites from building records. A building's stats hold
 * optional requirement ids, which lead through a requirement and one of its levels to a
 * prerequisite set. Each step of that chain passes null on, so callers get null instead of a
 * failure when an id or a row is absent. Observation follows the same ids but covers whole
 * requirements, not a single level.
 */
#include "game/home/model/building_extension.h"

#include "foundation/localization/localized_string.h"
#include "game/common/attributes/attribute_service.h"
#include "game/core/tables/tech_tree_store.h"
#include "game/home/model/home_attribute_driver.h"
#include "game/home/records/building.h"
#include "game/home/records/construction.h"
#include "game/research/model/requirement_extension.h"
#include "game/research/model/requirement_store.h"
#include "game/research/model/requirement_tech_tree_utils.h"
#include "runtime/numeric.h"

namespace Pellory {
namespace {

Ref<Requirement> FindRequirement(std::optional<int> id) {
    return id ? RequirementTechTreeUtils::GetRequirement(*id) : nullptr;
}

Ref<RequirementLevel> FindLevel(std::optional<int> requirementId, int level) {
    const Ref<Requirement> requirement = FindRequirement(requirementId);
    return requirement ? requirement->levels.Get(level) : nullptr;
}

Ref<PrerequisiteSet> PrerequisitesOf(const Ref<RequirementLevel>& level) {
    return level ? level->prerequisites : nullptr;
}

} // namespace

std::string BuildingExtension::GetName(const Building& building, int level) {
    // The placeholders are numbered so that a translation can reorder them: {0} is the building's
    // name and {1} the level, although the level comes first in this text.
    return Format(LocalizedString("Lv. {1} {0}"), building.name, level);
}

void BuildingExtension::ObservePrerequisites(const Building& building, const ObserverCallback<>& callback) {
    for (const auto& [level, stats] : building.stats)
        BuildingStatsExtension::ObservePrerequisites(*stats, callback);
}

int BuildingStatsExtension::GetComputedBuildTime(const BuildingStats& stats, int landId, int buildingId) {
    // The query works on a float, so the result is converted back to int, and a value beyond the
    // range of int is clamped to its limit instead of overflowing. The land and building ids tell
    // the query what the time is for, and the filter is built for this land.
    return SaturatingCast<int>(AttributeService::Query(
        PelloryAttributeGroups::BUILDING_CONSTRUCTION_TIME, static_cast<float>(stats.buildTime),
        {{"land_id", landId}, {"building_id", buildingId}}, CityAttributeUtils::GetAttributeSourceFilterFn(landId)));
}

Ref<RequirementLevel> BuildingStatsExtension::GetLevelRequirement(const BuildingStats& stats, int level) {
    return FindLevel(stats.levelRequirementId, level);
}

Ref<PrerequisiteSet> BuildingStatsExtension::GetLevelRequirementPrerequisites(const BuildingStats& stats, int level) {
    return PrerequisitesOf(GetLevelRequirement(stats, level));
}

Ref<PrerequisiteSet> BuildingStatsExtension::GetCountRequirementPrerequisites(const BuildingStats& stats, int level) {
    // Only the first level adds a building.
    if (level != 1 || !stats.countRequirementId)
        return nullptr;
    // The level of this requirement is the number of buildings of this kind that the player has.
    const Ref<UserRequirement> ownedBuildings =
        RequirementStore::Instance().userRequirements.Get(*stats.countRequirementId);
    // With two such buildings owned, this reads the prerequisites of level 3, the one for the
    // third building. Without a record the player counts as owning none, so level 1 is read.
    return PrerequisitesOf(FindLevel(stats.countRequirementId, ownedBuildings ? ownedBuildings->level + 1 : 1));
}

void BuildingStatsExtension::ObservePrerequisites(const BuildingStats& stats, const ObserverCallback<>& callback) {
    // Either id may be absent, and that must not stop the other from being observed, hence
    // `continue` and not `return`.
    for (const std::optional<int> id : {stats.levelRequirementId, stats.countRequirementId}) {
        const Ref<Requirement> requirement = FindRequirement(id);
        if (!requirement)
            continue;
        // A requirement's category can have prerequisites of its own, so both are observed. The
        // category is optional, but the requirement itself is observed either way.
        if (const Ref<RequirementCategory> category = RequirementExtension::GetCategory(*requirement))
            RequirementCategoryExtension::ObservePrerequisites(*category, callback);
        RequirementExtension::ObservePrerequisites(*requirement, callback);
    }
}

Ref<Building> ConstructionExtension::GetBuilding(const Construction& construction) {
    const AccessibleTechTree* tables = TechTreeStore::TryTables();
    // The tables may not be available yet, in which case the result is null, just as for a
    // building that they lack. Callers have to handle both, as the construction notification does
    // with its default name.
    return tables ? tables->buildings[construction.levelRegenUnitId] : nullptr;
}

} // namespace Pellory
