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

/// Questions about the player's lands, buildings and constructions.
class CityService {
public:
    /// The most that the offers of an extra slot reckon with.
    static constexpr int MAX_CONSTRUCTIONS = 2;

    /// The buildings bound to that land, or else those that may stand on any. It lasts until the tables change.
    static const std::vector<Ref<Building>>& ConstructableBuildingsForLand(int landId);
    /// Whether any building is bound to that land.
    static bool IsEnforcedLand(int landId);
    /// The building whose level 0 names that requirement, or null.
    static Ref<Building> GetBuildingForRequirementId(int requirementId);
    /// The lowest rule that stands before a post which is not built yet, or null.
    static Ref<BasicPrerequisite> GetNextPostBuildingToUnlock();

    static std::optional<int> GetLandIdForBuildingId(int buildingId);
    /// The lands that can take a hero, and those of them that have none.
    static std::vector<Ref<UserLandState>> PostableUserLands();
    static std::vector<Ref<UserLandState>> EmptyPostableUserLands();
    /// The lowest that is unexplored.
    static std::optional<int64_t> GetExplorableLandId();
    static bool IsExplorationAvailable() { return GetExplorableLandId().has_value(); }
    static std::optional<int> GetTownhallLevel();

    static Ref<BuildingStats> GetNextBuildingStats(const UserLandState& land);
    /// `land` may be null.
    static bool AreNextLevelBuildingPrerequisitesMet(const Ref<UserLandState>& land,
                                                     const BuildingStats& nextLevelBuildingStats);
    /// The four resources; zeros without a next level.
    static std::array<float, 4> GetBuildingUpgradeCosts(const UserLandState& land);
    /// Whatever it costs. False for a land that is null or unknown.
    static bool CanBuildingBeUpgradedRightNow(const Ref<UserLandState>& land);
    static bool CanBuildingBeUpgradedRightNow(int64_t landId);
    /// Of the idle lands: first those whose prerequisites are met, cheapest first, then the others.
    static std::vector<int64_t> GetLandIdsWhoseBuildingHasNextLevel();

    static bool IsBuildingUnderConstruction(int64_t landId);
    /// The level that it is being built to, or else the one that it has.
    static int GetInprogressBuildingLevel(int64_t landId);
    /// These four are null without one.
    static Ref<Construction> GetOngoingConstruction();
    static Ref<Construction> GetShortestOngoingConstruction();
    /// In the order of their land ids.
    static Ref<Construction> GetOngoingConstructionAtIndex(int index);
    static Ref<ConstructionTimerTracker> GetBuildingTrackerClosestToFinishing();

    /// Whether a slot is free.
    static bool IsConstructionAvailable();
    static int GetConstructionSlotCount();
    static bool IsExtraConstructionSlotUnlocked();
    static bool AreExtraConstructionSlotProductsAvailable();
    static bool IsUserSubscribedToExtraConstructionSlot();
    /// False for one that grants a slot while the most constructions run.
    static bool ShouldShowExtraConstructionSlotProduct(const AbstractProductDetails& product);
};

} // namespace Pellory
