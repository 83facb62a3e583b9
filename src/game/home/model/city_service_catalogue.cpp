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

/// The buildings for `CityService::ConstructableBuildingsForLand`. The tables can assign a building to a certain land.
struct ConstructableBuildings {
    Dictionary<int, Buildings> assignedByLandId;
    Buildings forAnyLand;
};

Buildings AllBuildings() {
    const AccessibleTechTree* tables = TechTreeStore::TryTables();
    Buildings buildings = tables ? tables->buildings.Values() : Buildings();
    std::erase(buildings, nullptr);
    return buildings;
}

/// The requirement limits how many buildings of this kind the player can have.
void AddConstructableBuilding(const Ref<Building>& building, int countRequirementId,
                              ConstructableBuildings& constructable) {
    const Ref<Requirement> requirement = RequirementTechTreeUtils::GetRequirement(countRequirementId);
    if (!requirement) {
        Logging::LogError("Building: max count requirement data missing for requirement id: {0}", countRequirementId);
        return;
    }
    bool fitsAnyLand = false;
    // Level 1 is for the first building of this kind, level 2 for the second one, and so on. `requiredLandId` is the
    // only land on which that building can stand.
    for (const auto& [buildingCount, level] : requirement->levels) {
        if (level->requiredLandId)
            constructable.assignedByLandId[*level->requiredLandId].push_back(building);
        else
            fitsAnyLand = true;
    }
    if (fitsAnyLand)
        constructable.forAnyLand.push_back(building);
}

ConstructableBuildings CollectConstructableBuildings() {
    Buildings buildings = AllBuildings();
    SortBy(buildings, &Building::sortType);
    ConstructableBuildings constructable;
    for (const Ref<Building>& building : buildings) {
        // The levels of the requirement `countRequirementId` allow the first building of this kind, the second one, and
        // so on. Buildings without such a requirement are left out.
        const Ref<BuildingStats> firstLevel = building->stats.Get(1);
        if (firstLevel && firstLevel->countRequirementId)
            AddConstructableBuilding(building, *firstLevel->countRequirementId, constructable);
    }
    return constructable;
}

Dictionary<int, Ref<Building>> MapRequirementsToBuildings() {
    Dictionary<int, Ref<Building>> buildingsByRequirementId;
    for (const Ref<Building>& building : AllBuildings()) {
        // A building can have two requirements. Their ids are the same at all levels of the building.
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

/// Returns the condition for the building's first level that compares the level of a requirement, such as "the Living
/// Room must be at level 2". Null if there is none.
Ref<BasicPrerequisite> UnlockConditionOf(const Building& building) {
    const Ref<BuildingStats> stats = FirstLevelOf(building.stats);
    if (!stats || !stats->levelRequirementId)
        return nullptr;
    // The prerequisites for the levels of the building are in a requirement.
    const Ref<Requirement> requirement = RequirementTechTreeUtils::GetRequirement(*stats->levelRequirementId);
    const Ref<RequirementLevel> level = requirement ? FirstLevelOf(requirement->levels) : nullptr;
    if (!level || !level->prerequisites)
        return nullptr;
    // The prerequisites are grouped by what they compare. This group is for the levels of requirements.
    return level->prerequisites->prerequisites.Get(Requirement::PREREQUISITE_GROUP).As<BasicPrerequisite>();
}

uint32_t TablesVersion() {
    const AccessibleTechTree* tables = TechTreeStore::TryTables();
    return tables ? tables->Version() : std::numeric_limits<uint32_t>::max();
}

VersionedLazy<ConstructableBuildings> constructableBuildings(&TablesVersion, &CollectConstructableBuildings);
VersionedLazy<Dictionary<int, Ref<Building>>> buildingsByRequirement(&TablesVersion, &MapRequirementsToBuildings);
const ResetOnRestart resetCaches([] {
    constructableBuildings.Clear();
    buildingsByRequirement.Clear();
});

} // namespace

const Buildings& CityService::ConstructableBuildingsForLand(int landId) {
    const ConstructableBuildings& constructable = constructableBuildings.GetValue();
    const Buildings* assignedBuildings = constructable.assignedByLandId.Find(landId);
    return assignedBuildings ? *assignedBuildings : constructable.forAnyLand;
}

bool CityService::IsEnforcedLand(int landId) {
    return constructableBuildings.GetValue().assignedByLandId.Contains(landId);
}

Ref<Building> CityService::GetBuildingForRequirementId(int requirementId) {
    return buildingsByRequirement.GetValue().Get(requirementId);
}

/// Returns the condition that unlocks the next bedroom, and not the bedroom itself.
Ref<BasicPrerequisite> CityService::GetNextPostBuildingToUnlock() {
    // The conditions can be compared, because each of them requires a level of the living room.
    Ref<BasicPrerequisite> lowestCondition;
    for (const Ref<Building>& building : AllBuildings()) {
        // In the tables, bedrooms have the type `DEFENCE`. A building without a type counts as a bedroom, too.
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
