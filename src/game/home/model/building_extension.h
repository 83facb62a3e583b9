#pragma once

#include "observation/observable.h"
#include "observation/prerequisites/prerequisite_set.h"

namespace Pellory {

struct Building;
struct BuildingStats;
struct Construction;
struct RequirementLevel;

/// Values derived from a building's record in the tables.
class BuildingExtension {
public:
    /// Returns a name such as "Lv. 2 Kitchen".
    static std::string GetName(const Building& building, int level);
    /// Calls `callback` whenever the result of a prerequisite may have changed, for any level of the building.
    /// `PrerequisiteService::RemoveObservation` ends this.
    static void ObservePrerequisites(const Building& building, const ObserverCallback<>& callback);
};

/// Values derived from one level of a building. The functions that return a `Ref` return null if the tables lack the
/// data.
class BuildingStatsExtension {
public:
    /// Returns the time for building this level, in seconds. The attributes that affect the player as a whole and those
    /// of the land's furniture are already applied.
    static int GetComputedBuildTime(const BuildingStats& stats, int landId, int buildingId);

    static Ref<RequirementLevel> GetLevelRequirement(const BuildingStats& stats, int level);
    static Ref<PrerequisiteSet> GetLevelRequirementPrerequisites(const BuildingStats& stats, int level);
    /// Returns the prerequisites for owning one more building of this kind. Null unless `level` is 1, because only the
    /// first level adds a building.
    static Ref<PrerequisiteSet> GetCountRequirementPrerequisites(const BuildingStats& stats, int level);
    static void ObservePrerequisites(const BuildingStats& stats, const ObserverCallback<>& callback);
};

class ConstructionExtension {
public:
    /// Returns the building that is under construction, or null if the tables lack it.
    static Ref<Building> GetBuilding(const Construction& construction);
};

} // namespace Pellory
