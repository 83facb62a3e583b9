#pragma once

#include "observation/observable.h"
#include "observation/prerequisites/prerequisite_set.h"

namespace Pellory {

struct Building;
struct BuildingStats;
struct Construction;
struct RequirementLevel;

// Each `ObservePrerequisites` is undone by `PrerequisiteService::RemoveObservation`.

/// What follows from a building's catalogue record.
class BuildingExtension {
public:
    /// As in "Lv. 2 Kitchen".
    static std::string GetName(const Building& building, int level);
    /// Those of every level.
    static void ObservePrerequisites(const Building& building, const ObserverCallback<>& callback);
};

/// What follows from one level of a building. What the tables lack is null.
class BuildingStatsExtension {
public:
    /// In whole seconds, after the player's global boosts and those of that land's furniture.
    static int GetComputedBuildTime(const BuildingStats& stats, int landId, int buildingId);

    static Ref<RequirementLevel> GetLevelRequirement(const BuildingStats& stats, int level);
    static Ref<PrerequisiteSet> GetLevelRequirementPrerequisites(const BuildingStats& stats, int level);
    /// What one more of the building asks for, so only level 1 has any.
    static Ref<PrerequisiteSet> GetCountRequirementPrerequisites(const BuildingStats& stats, int level);
    static void ObservePrerequisites(const BuildingStats& stats, const ObserverCallback<>& callback);
};

class ConstructionExtension {
public:
    /// Null when the tables lack it.
    static Ref<Building> GetBuilding(const Construction& construction);
};

} // namespace Pellory
