#pragma once

#include "observation/prerequisites/basic_prerequisite.h"

#include <array>

namespace Pellory {

class ConstructionTimerTracker;
struct AbstractProductDetails;
struct Building;
struct BuildingStats;
struct Construction;
struct UserLandState;

/// Queries about the player's lands, buildings and constructions.
class CityService {
public:
    /// While this many constructions are running, the game doesn't offer the player an extra slot for constructions.
    static constexpr int MAX_CONSTRUCTIONS = 2;

    /// Returns the buildings that the tables assign to this land. If there are none, returns the buildings that can
    /// stand on any land. The reference is valid until the tables change.
    static const std::vector<Ref<Building>>& ConstructableBuildingsForLand(int landId);
    /// Whether the tables assign a building to this land.
    static bool IsEnforcedLand(int landId);
    /// Returns the building to which this requirement belongs, or null. Only considers the requirements in the
    /// building's record for level 0.
    static Ref<Building> GetBuildingForRequirementId(int requirementId);
    /// Returns the condition that unlocks the next bedroom, or null if there is none. If the player lacks several
    /// bedrooms, returns the condition that requires the lowest level.
    static Ref<BasicPrerequisite> GetNextPostBuildingToUnlock();

    static std::optional<int> GetLandIdForBuildingId(int buildingId);
    /// Returns the lands where a hero can live. The next function returns only those where no hero lives yet.
    static std::vector<Ref<UserLandState>> PostableUserLands();
    static std::vector<Ref<UserLandState>> EmptyPostableUserLands();
    /// Returns the lowest id of an unexplored land, or null.
    static std::optional<int64_t> GetExplorableLandId();
    static bool IsExplorationAvailable() { return GetExplorableLandId().has_value(); }
    static std::optional<int> GetTownhallLevel();

    static Ref<BuildingStats> GetNextBuildingStats(const UserLandState& land);
    /// Whether the prerequisites for the next level of the land's building are met. If `land` is null, this is level 1.
    static bool AreNextLevelBuildingPrerequisitesMet(const Ref<UserLandState>& land,
                                                     const BuildingStats& nextLevelBuildingStats);
    /// Returns how much of each of the four resources the next level costs. All are 0 if there is no next level.
    static std::array<float, 4> GetBuildingUpgradeCosts(const UserLandState& land);
    /// Whether the construction of the next level could begin now. Doesn't check whether the player can afford it.
    static bool CanBuildingBeUpgradedRightNow(const Ref<UserLandState>& land);
    static bool CanBuildingBeUpgradedRightNow(int64_t landId);
    /// Returns the lands whose building has a next level and isn't under construction. Lands whose prerequisites are
    /// met come first, sorted by their cost in the first resource.
    static std::vector<int64_t> GetLandIdsWhoseBuildingHasNextLevel();

    static bool IsBuildingUnderConstruction(int64_t landId);
    /// Returns the level that a running construction will reach, or else the building's current level.
    static int GetInprogressBuildingLevel(int64_t landId);
    /// Returns any of the running constructions. This and the next three functions return null if there are none.
    static Ref<Construction> GetOngoingConstruction();
    static Ref<Construction> GetShortestOngoingConstruction();
    /// Returns one of the running constructions, which are sorted by land id. Null if there is none at this index.
    static Ref<Construction> GetOngoingConstructionAtIndex(int index);
    static Ref<ConstructionTimerTracker> GetBuildingTrackerClosestToFinishing();

    /// Whether a construction slot is free.
    static bool IsConstructionAvailable();
    static int GetConstructionSlotCount();
    static bool IsExtraConstructionSlotUnlocked();
    static bool AreExtraConstructionSlotProductsAvailable();
    static bool IsUserSubscribedToExtraConstructionSlot();
    /// Whether the player is offered this product. Returns false only if it grants another construction slot, and at
    /// least `MAX_CONSTRUCTIONS` constructions are running.
    static bool ShouldShowExtraConstructionSlotProduct(const AbstractProductDetails& product);
};

} // namespace Pellory
