/*
 * Answers questions about the player's lands, building levels and construction slots from the
 * current contents of `CityStore`, without changing the store. The upgrade queries build on each
 * other: the record of the next level comes first, then its prerequisites, then the free slots and
 * the constructions that are already running. Running constructions are keyed by land id, so a
 * land has at most one. The slot queries combine their number with player attributes and with the
 * products in the shop.
 */
#include "game/home/model/city_service.h"

#include "game/common/attributes/attribute_service.h"
#include "game/home/model/building_extension.h"
#include "game/home/model/city_store.h"
#include "game/home/model/home_timers.h"
#include "game/home/model/user_land_state_extension.h"
#include "game/store/model/catalogue/store_service.h"
#include "runtime/sort.h"

#include <algorithm>

namespace Pellory {
namespace {

// Filters a copy of the values, so the store keeps its lands and the result keeps their order.
// Each land is dereferenced, which relies on `CityStore` removing an entry when an update holds
// null for it.
std::vector<Ref<UserLandState>> LandsWhere(bool (*condition)(const UserLandState&)) {
    std::vector<Ref<UserLandState>> lands = CityStore::Instance().userLands.Values();
    std::erase_if(lands, [&](const Ref<UserLandState>& land) { return !condition(*land); });
    return lands;
}

const Dictionary<int64_t, Ref<Construction>>& RunningConstructions() {
    return CityStore::Instance().userConstructions;
}

float ConstructionSlots() {
    return AttributeService::Query(PelloryAttributeGroups::CONSTRUCTION_SLOTS, 1);
}

/// Returns the first item for which `key` has the lowest value, or null if there are no items.
template <class T, class Key>
Ref<T> MinimumBy(const std::vector<Ref<T>>& items, Key key) {
    // The check for an empty list has to come first, because `min_element` would then return the
    // end iterator, which must not be dereferenced.
    return items.empty() ? nullptr : *std::ranges::min_element(items, {}, key);
}

} // namespace

std::optional<int> CityService::GetLandIdForBuildingId(int buildingId) {
    // The player normally has only one building of each kind, so it doesn't matter which match is returned.
    std::optional<int> lastMatch;
    for (const auto& [landId, land] : CityStore::Instance().userLands) {
        if (land->buildingId == buildingId)
            lastMatch = land->landId;
    }
    return lastMatch;
}

std::vector<Ref<UserLandState>> CityService::PostableUserLands() {
    return LandsWhere(&UserLandStateExtension::IsPost);
}

std::vector<Ref<UserLandState>> CityService::EmptyPostableUserLands() {
    return LandsWhere(&UserLandStateExtension::IsEmpty);
}

std::optional<int64_t> CityService::GetExplorableLandId() {
    // This lambda must not capture anything, because `LandsWhere` takes a plain function pointer.
    const auto isUnexplored = [](const UserLandState& land) { return land.state == LandState::UNEXPLORED; };
    const Ref<UserLandState> lowest = MinimumBy(LandsWhere(isUnexplored), &UserLandState::landId);
    return lowest ? std::optional(lowest->landId) : std::nullopt;
}

// The result is empty if no land has the town hall, and also if its land has no building level
// yet.
std::optional<int> CityService::GetTownhallLevel() {
    const std::optional<int> landId = GetLandIdForBuildingId(CityStore::TOWNHALL_BUILDING_ID);
    const Ref<UserLandState> land = landId ? CityStore::Instance().userLands.Get(*landId) : nullptr;
    return land ? land->buildingLevel : std::nullopt;
}

Ref<BuildingStats> CityService::GetNextBuildingStats(const UserLandState& land) {
    // Without a store, the callers see the same null as for a building that has no next level.
    return CityStore::TryInstance() ? UserLandStateExtension::GetBuildingStatsForNextLevel(land) : nullptr;
}

bool CityService::AreNextLevelBuildingPrerequisitesMet(const Ref<UserLandState>& land,
                                                       const BuildingStats& nextLevelBuildingStats) {
    // A land at level 3 asks for the rules of level 4. A null land, or one without a level, asks
    // for level 1.
    const int nextLevel = (land ? land->buildingLevel.value_or(0) : 0) + 1;
    const auto rules = BuildingStatsExtension::GetLevelRequirementPrerequisites(nextLevelBuildingStats, nextLevel);
    // A level without rules counts as met.
    return !rules || rules->AreMet();
}

std::array<float, 4> CityService::GetBuildingUpgradeCosts(const UserLandState& land) {
    const Ref<BuildingStats> next = GetNextBuildingStats(land);
    // The four zeros look the same as a free upgrade. A caller that must tell them apart has to
    // check `GetNextBuildingStats` itself.
    if (!next)
        return {};
    return {next->costRes1, next->costRes2, next->costRes3, next->costRes4};
}

bool CityService::CanBuildingBeUpgradedRightNow(const Ref<UserLandState>& land) {
    const Ref<BuildingStats> next = land ? GetNextBuildingStats(*land) : nullptr;
    // `next` has to be tested first. It is non-null only if `land` is too, and the later
    // conditions dereference both.
    return next && IsConstructionAvailable() && AreNextLevelBuildingPrerequisitesMet(land, *next) &&
           !IsBuildingUnderConstruction(land->landId);
}

bool CityService::CanBuildingBeUpgradedRightNow(int64_t landId) {
    return CanBuildingBeUpgradedRightNow(CityStore::Instance().userLands.Get(landId));
}

std::vector<int64_t> CityService::GetLandIdsWhoseBuildingHasNextLevel() {
    // The cost is the first member of the pair so that it decides the sort order. If land 9 costs
    // 50, land 4 costs 20 and land 2 has unmet prerequisites, the result is 4, 9, 2.
    std::vector<std::pair<float, int64_t>> readyLandsWithCost;
    std::vector<int64_t> landsWithUnmetPrerequisites;
    for (const auto& [landId, land] : CityStore::Instance().userLands) {
        const Ref<BuildingStats> next = GetNextBuildingStats(*land);
        // Free slots aren't checked here, so a land in the result can still fail
        // `CanBuildingBeUpgradedRightNow`.
        if (!next || IsBuildingUnderConstruction(landId))
            continue;
        if (AreNextLevelBuildingPrerequisitesMet(land, *next))
            readyLandsWithCost.emplace_back(next->costRes1, landId);
        else
            landsWithUnmetPrerequisites.push_back(landId);
    }
    // Puts the cheapest upgrade first, without regard to items. Rooms cost none of the other resources.
    Sort(readyLandsWithCost);
    std::vector<int64_t> landIds;
    for (const auto& [cost, landId] : readyLandsWithCost)
        landIds.push_back(landId);
    landIds.insert(landIds.end(), landsWithUnmetPrerequisites.begin(), landsWithUnmetPrerequisites.end());
    return landIds;
}

bool CityService::IsBuildingUnderConstruction(int64_t landId) {
    // Only the entry in the store counts, not its completion date. A construction whose time has
    // run out is still included until an update removes it.
    return RunningConstructions().Contains(landId);
}

int CityService::GetInprogressBuildingLevel(int64_t landId) {
    // While a building goes from level 2 to 3, this returns 3. Without a construction it returns
    // the stored level, or 0 for an unknown land.
    if (const Ref<Construction> construction = RunningConstructions().Get(landId))
        return construction->level;
    const Ref<UserLandState> land = CityStore::Instance().userLands.Get(landId);
    return land ? land->buildingLevel.value_or(0) : 0;
}

Ref<Construction> CityService::GetOngoingConstruction() {
    return RunningConstructions().IsEmpty() ? nullptr : RunningConstructions().begin()->value;
}

Ref<Construction> CityService::GetShortestOngoingConstruction() {
    return MinimumBy(RunningConstructions().Values(), &Construction::completionDate);
}

Ref<Construction> CityService::GetOngoingConstructionAtIndex(int index) {
    if (index < 0 || index >= RunningConstructions().Count())
        return nullptr;
    // Sorting the keys makes the index independent of the dictionary's order. With constructions
    // on lands 12 and 5, index 0 is land 5 and index 1 is land 12.
    std::vector<int64_t> landIds = RunningConstructions().Keys();
    Sort(landIds);
    return RunningConstructions().At(landIds[index]);
}

Ref<ConstructionTimerTracker> CityService::GetBuildingTrackerClosestToFinishing() {
    // Compares the remaining time of the trackers, and not the completion dates in the store as
    // `GetShortestOngoingConstruction` does.
    return MinimumBy(ConstructionTimerTrackerManager::RunningTrackers(), &AbstractTimerTracker::GetTimeRemaining)
        .As<ConstructionTimerTracker>();
}

bool CityService::IsConstructionAvailable() {
    // With 2 slots, one running construction leaves room for another, but two don't.
    return ConstructionSlots() > static_cast<float>(RunningConstructions().Count());
}

int CityService::GetConstructionSlotCount() {
    // The attribute is a float, and a plain cast of a value outside the range of `int` would be
    // undefined.
    return SaturatingCast<int>(ConstructionSlots());
}

bool CityService::IsExtraConstructionSlotUnlocked() {
    return AttributeService::Query(PelloryAttributeGroups::EXTRA_CONSTRUCTION_SLOTS) >= 1;
}

bool CityService::AreExtraConstructionSlotProductsAvailable() {
    // The shop is searched last, and only if the slot is still locked and fewer than two
    // constructions are running.
    return !IsExtraConstructionSlotUnlocked() && RunningConstructions().Count() < MAX_CONSTRUCTIONS &&
           !StoreService::GetProductsGrantingAttributeGroup(PelloryAttributeGroups::EXTRA_CONSTRUCTION_SLOTS).empty();
}

bool CityService::IsUserSubscribedToExtraConstructionSlot() {
    return StoreService::HasSubscriptionGrantingAttributeGroup(PelloryAttributeGroups::EXTRA_CONSTRUCTION_SLOTS);
}

bool CityService::ShouldShowExtraConstructionSlotProduct(const AbstractProductDetails& product) {
    // With one construction running, the first condition already holds, and the product isn't
    // examined.
    return RunningConstructions().Count() < MAX_CONSTRUCTIONS ||
           !StoreService::DoesProductGrantAttributeGroup(product, PelloryAttributeGroups::CONSTRUCTION_SLOTS);
}

} // namespace Pellory
