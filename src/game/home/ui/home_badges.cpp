/*
 * Computes the counts of two badges about room construction. `CanObserve` tests for the stores
 * first, because `Observe` uses the city store without a null check. `Observe` then subscribes to
 * the data behind the count, and `UpdateBadgeCount` recounts and also chooses anew which timers to
 * watch.
 */
#include "game/home/ui/home_badges.h"

#include "engine/data/type_registry.h"
#include "game/common/attributes/attribute_store.h"
#include "game/common/timers/timer_tracking_controller.h"
#include "game/core/tables/tech_tree_store.h"
#include "game/home/model/building_extension.h"
#include "game/home/model/city_service.h"
#include "game/home/model/city_store.h"
#include "game/home/model/home_timers.h"
#include "game/home/records/building.h"
#include "game/inventory/model/item_store.h"
#include "game/inventory/model/player_balances.h"
#include "game/inventory/model/resource_store.h"

namespace Pellory {
namespace {

// Without a timer controller or an available construction tracker, the result is false before any
// land is checked.
bool CanUpgradeAnyRoom() {
    const TimerTrackingController* timers = TimerTrackingController::TryInstance();
    return timers && timers->IsTrackerAvailable(TimerType::CONSTRUCTION) &&
           std::ranges::any_of(CityStore::Instance().userLands.Keys(),
                               [](int64_t landId) { return CityService::CanBuildingBeUpgradedRightNow(landId); });
}

} // namespace

bool ConstructionTimerMenuButtonBadgeDataSource::CanObserve() const {
    return CityStore::TryInstance() != nullptr;
}

void ConstructionTimerMenuButtonBadgeDataSource::Observe() {
    Watch(CityStore::Instance().userConstructions, AttributeStore::AttributeGroups);
}

void ConstructionTimerMenuButtonBadgeDataSource::UpdateBadgeCount() {
    if (CityService::IsConstructionAvailable() && !CityService::GetLandIdsWhoseBuildingHasNextLevel().empty()) {
        // The badge shows how many slots are free. The remaining time of the running constructions doesn't matter.
        WatchTimers(/*trackers=*/{});
        // With 3 slots and 1 construction, for example, the badge shows 2.
        SetCount(CityService::GetConstructionSlotCount() - CityStore::Instance().userConstructions.Count());
        return;
    }
    // Otherwise, it shows how many constructions the player can finish without paying, or ask others to help with.
    const std::vector<Ref<AbstractTimerTracker>> trackers = ConstructionTimerTrackerManager::RunningTrackers();
    // These trackers must be watched, because whether one is actionable can change while the
    // observed stores stay the same.
    WatchTimers(trackers);
    SetCount(static_cast<int>(std::ranges::count_if(trackers, &AbstractTimerTracker::IsActionable)));
}

bool UpgradableRoomBadgeDataSource::CanObserve() const {
    return CityStore::TryInstance() && ItemStore::TryInstance() && ResourceStore::TryInstance();
}

void UpgradableRoomBadgeDataSource::Observe() {
    Watch(CityStore::Instance().userLands, CityStore::Instance().userConstructions, PlayerBalances,
          AttributeStore::AttributeGroups);
    // Goes through the buildings of the tables, not the player's lands, so a prerequisite of a
    // building that the player doesn't have also causes a recount.
    for (const auto& [id, building] : TechTreeStore::Tables().buildings)
        BuildingExtension::ObservePrerequisites(*building, RecountCallback());
}

void UpgradableRoomBadgeDataSource::UpdateBadgeCount() {
    const std::vector<Ref<AbstractTimerTracker>> trackers = ConstructionTimerTrackerManager::RunningTrackers();
    WatchTimers(trackers);
    const bool canComplete = std::ranges::any_of(trackers, &AbstractTimerTracker::IsReadyToComplete);
    // The badge is only a flag: it shows 1 whether one room or five qualify. A construction that
    // is ready to complete is enough by itself, and `CanUpgradeAnyRoom` then isn't called.
    SetCount(canComplete || CanUpgradeAnyRoom() ? 1 : 0);
}

const Registration homeBadges([](TypeRegistry& types) {
    types.Add<ConstructionTimerMenuButtonBadgeDataSource>().Add<UpgradableRoomBadgeDataSource>();
});

} // namespace Pellory
