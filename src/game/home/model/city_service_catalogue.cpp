#include "foundation/collections/versioned_lazy.h"
#include "foundation/logging/logging.h"
#include "game/core/tables/tech_tree_store.h"
#include "game/home/model/city_service.h"
#include "game/home/records/building.h"
#include "game/research/model/requirement_tech_tree_utils.h"
#include "observation/prerequisites/prerequisite_set.h"
#include "runtime/sort.h"

namespace Pellory {
namespace {

using Buildings = std::vector<Ref<Building>>;

/// The buildings that the player can build. The tables assign some of them to a certain land.
struct BuildingOptions {
    Dictionary<int, Buildings> assignedByLandId;
    Buildings forAnyLand;
};

Buildings AllBuildings() {
    const AccessibleTechTree* tables = TechTreeStore::TryTables();
    Buildings buildings = tables ? tables->buildings.Values() : Buildings();
    std::erase(buildings, nullptr);
    return buildings;
}

void AddOption(const Ref<Building>& building, int countRequirementId, BuildingOptions& options) {
    const Ref<Requirement> requirement = RequirementTechTreeUtils::GetRequirement(countRequirementId);
    if (!requirement) {
        Logging::LogError("Building: max count requirement data missing for requirement id: {0}", countRequirementId);
        return;
    }
    bool fitsAnyLand = false;
    // The level of this requirement is the number of buildings of this kind.
    for (const auto& [buildingCount, level] : requirement->levels) {
        if (level->requiredLandId)
            options.assignedByLandId[*level->requiredLandId].push_back(building);
        else
            fitsAnyLand = true;
    }
    if (fitsAnyLand)
        options.forAnyLand.push_back(building);
}

BuildingOptions CollectOptions() {
    Buildings buildings = AllBuildings();
    SortBy(buildings, &Building::sortType);
    BuildingOptions options;
    for (const Ref<Building>& building : buildings) {
        const Ref<BuildingStats> firstLevel = building->stats.Get(1);
        if (firstLevel && firstLevel->countRequirementId)
            AddOption(building, *firstLevel->countRequirementId, options);
    }
    return options;
}

Dictionary<int, Ref<Building>> MapRequirementsToBuildings() {
    Dictionary<int, Ref<Building>> buildingsByRequirementId;
    for (const Ref<Building>& building : AllBuildings()) {
        // All levels name the same requirements. At level 0, the room isn't renovated yet.
        const Ref<BuildingStats> levelZero = building->stats.Get(0);
        if (!levelZero)
            continue;
        for (const std::optional<int> requirementId : {levelZero->levelRequirementId, levelZero->countRequirementId}) {
            if (requirementId)
                buildingsByRequirementId.Set(*requirementId, building);
        }
    }
    return buildingsByRequirementId;
}

template <class T>
Ref<T> FirstLevelOf(const Dictionary<int, Ref<T>>& levels) {
    return levels.IsEmpty() ? nullptr : levels.begin()->value;
}

/// Returns the condition for the first level of the building, such as a certain level of another room.
Ref<BasicPrerequisite> UnlockConditionOf(const Building& building) {
    const Ref<BuildingStats> stats = FirstLevelOf(building.stats);
    if (!stats || !stats->levelRequirementId)
        return nullptr;
    const Ref<Requirement> requirement = RequirementTechTreeUtils::GetRequirement(*stats->levelRequirementId);
    const Ref<RequirementLevel> level = requirement ? FirstLevelOf(requirement->levels) : nullptr;
    if (!level || !level->prerequisites)
        return nullptr;
    // Of the prerequisites, this group compares the levels of rooms.
    return level->prerequisites->prerequisites.Get(Requirement::PREREQUISITE_GROUP).As<BasicPrerequisite>();
}

uint32_t TablesVersion() {
    const AccessibleTechTree* tables = TechTreeStore::TryTables();
    return tables ? tables->Version() : std::numeric_limits<uint32_t>::max();
}

VersionedLazy<BuildingOptions> buildingOptions(&TablesVersion, &CollectOptions);
VersionedLazy<Dictionary<int, Ref<Building>>> buildingsByRequirement(&TablesVersion, &MapRequirementsToBuildings);
const ResetOnRestart resetCaches([] {
    buildingOptions.Clear();
    buildingsByRequirement.Clear();
});

} // namespace

const Buildings& CityService::ConstructableBuildingsForLand(int landId) {
    const BuildingOptions& options = buildingOptions.GetValue();
    const Buildings* assignedBuildings = options.assignedByLandId.Find(landId);
    return assignedBuildings ? *assignedBuildings : options.forAnyLand;
}

bool CityService::IsEnforcedLand(int landId) {
    return buildingOptions.GetValue().assignedByLandId.Contains(landId);
}

Ref<Building> CityService::GetBuildingForRequirementId(int requirementId) {
    return buildingsByRequirement.GetValue().Get(requirementId);
}

/// Returns the condition for the next bedroom that the player can unlock.
Ref<BasicPrerequisite> CityService::GetNextPostBuildingToUnlock() {
    // The conditions can be compared, because each of them requires a level of the living room.
    Ref<BasicPrerequisite> lowestCondition;
    for (const Ref<Building>& building : AllBuildings()) {
        const bool isBedroom = building->type == BuildingType::NONE || building->type == BuildingType::DEFENCE;
        const bool isOwned = GetLandIdForBuildingId(building->id).has_value();
        if (!isBedroom || isOwned)
            continue;
        const Ref<BasicPrerequisite> condition = UnlockConditionOf(*building);
        const std::optional<int> requiredLevel = condition ? condition->operand : std::nullopt;
        if (requiredLevel && (!lowestCondition || requiredLevel < lowestCondition->operand))
            lowestCondition = condition;
    }
    return lowestCondition;
}

} // namespace Pellory
