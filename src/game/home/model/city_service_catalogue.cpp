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

struct BuildingOptions {
    Dictionary<int, Buildings> enforcedByLandId;
    Buildings unenforced;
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
    for (const auto& [count, level] : requirement->levels) {
        if (level->requiredLandId)
            options.enforcedByLandId[*level->requiredLandId].push_back(building);
        else
            fitsAnyLand = true;
    }
    if (fitsAnyLand)
        options.unenforced.push_back(building);
}

BuildingOptions CollectOptions() {
    Buildings buildings = AllBuildings();
    SortBy(buildings, &Building::sortType);
    BuildingOptions options;
    for (const Ref<Building>& building : buildings) {
        if (const Ref<BuildingStats> first = building->stats.Get(1); first && first->countRequirementId)
            AddOption(building, *first->countRequirementId, options);
    }
    return options;
}

Dictionary<int, Ref<Building>> IndexByRequirement() {
    Dictionary<int, Ref<Building>> index;
    for (const Ref<Building>& building : AllBuildings()) {
        const Ref<BuildingStats> unbuilt = building->stats.Get(0);
        if (!unbuilt)
            continue;
        for (const std::optional<int> id : {unbuilt->levelRequirementId, unbuilt->countRequirementId}) {
            if (id)
                index.Set(*id, building);
        }
    }
    return index;
}

template <class T>
Ref<T> FirstOf(const Dictionary<int, Ref<T>>& levels) {
    return levels.IsEmpty() ? nullptr : levels.begin()->value;
}

Ref<BasicPrerequisite> UnlockRuleOf(const Building& building) {
    const Ref<BuildingStats> stats = FirstOf(building.stats);
    if (!stats || !stats->levelRequirementId)
        return nullptr;
    const Ref<Requirement> requirement = RequirementTechTreeUtils::GetRequirement(*stats->levelRequirementId);
    const Ref<RequirementLevel> level = requirement ? FirstOf(requirement->levels) : nullptr;
    if (!level || !level->prerequisites)
        return nullptr;
    return level->prerequisites->prerequisites.Get(Requirement::PREREQUISITE_GROUP).As<BasicPrerequisite>();
}

uint32_t TablesVersion() {
    const AccessibleTechTree* tables = TechTreeStore::TryTables();
    return tables ? tables->Version() : std::numeric_limits<uint32_t>::max();
}

VersionedLazy<BuildingOptions> buildingOptions(&TablesVersion, &CollectOptions);
VersionedLazy<Dictionary<int, Ref<Building>>> buildingsByRequirement(&TablesVersion, &IndexByRequirement);
const ResetOnRestart resetCaches([] {
    buildingOptions.Clear();
    buildingsByRequirement.Clear();
});

} // namespace

const Buildings& CityService::ConstructableBuildingsForLand(int landId) {
    const BuildingOptions& options = buildingOptions.GetValue();
    const Buildings* enforced = options.enforcedByLandId.Find(landId);
    return enforced ? *enforced : options.unenforced;
}

bool CityService::IsEnforcedLand(int landId) {
    return buildingOptions.GetValue().enforcedByLandId.Contains(landId);
}

Ref<Building> CityService::GetBuildingForRequirementId(int requirementId) {
    return buildingsByRequirement.GetValue().Get(requirementId);
}

Ref<BasicPrerequisite> CityService::GetNextPostBuildingToUnlock() {
    Ref<BasicPrerequisite> lowest;
    for (const Ref<Building>& building : AllBuildings()) {
        const bool isPost = building->type == BuildingType::NONE || building->type == BuildingType::DEFENCE;
        if (!isPost || GetLandIdForBuildingId(building->id))
            continue;
        const Ref<BasicPrerequisite> rule = UnlockRuleOf(*building);
        if (rule && rule->operand && (!lowest || rule->operand < lowest->operand))
            lowest = rule;
    }
    return lowest;
}

} // namespace Pellory
