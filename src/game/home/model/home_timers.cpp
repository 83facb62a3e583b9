/*
 * Supplies the timers of room constructions and land explorations. Each manager watches its
 * dictionary in the city store and the help requests, hands the records to `UpdateTimerType` on a
 * refresh, and creates the tracker for a given land id. The land id ties it all together: it is
 * the store's key, the tracker's id and the field that the refresh names.
 */
#include "game/home/model/home_timers.h"

#include "game/common/timers/timer_store.h"
#include "game/common/timers/timer_tracking_controller.h"
#include "game/home/model/building_extension.h"
#include "game/home/model/city_store.h"
#include "game/home/records/building.h"

namespace Pellory {

std::optional<int> ConstructionTimerTracker::GetScopeId() const {
    return model ? std::optional(model->landId) : std::nullopt;
}

// The result is the building and the level it reaches, while the land is the scope. Raising
// building 12 on land 4 to level 3, for example, gives scope 4, result id 12 and value 3.
std::optional<int> ConstructionTimerTracker::GetFireResultId() const {
    return model ? std::optional(model->levelRegenUnitId) : std::nullopt;
}

std::optional<int> ConstructionTimerTracker::GetFireResultValue() const {
    return model ? std::optional(model->level) : std::nullopt;
}

// An exploration has no building to report, so here the land itself is the result.
std::optional<int> ExplorationTimerTracker::GetFireResultId() const {
    return model ? std::optional(model->landId) : std::nullopt;
}

std::vector<Ref<AbstractTimerTracker>> ConstructionTimerTrackerManager::RunningTrackers() {
    std::vector<Ref<AbstractTimerTracker>> trackers;
    if (const TimerTrackingController* controller = TimerTrackingController::TryInstance()) {
        // The list follows the store's constructions and not the controller's own trackers, so it
        // has one entry per construction.
        for (const int64_t landId : CityStore::Instance().userConstructions.Keys())
            trackers.push_back(controller->GetTracker(TimerType::CONSTRUCTION, landId));
    }
    return trackers;
}

void ConstructionTimerTrackerManager::StartObserving() {
    Watch(CityStore::Instance().userConstructions);
    Watch(TimerStore::Instance().userHelpRequests);
}

void ConstructionTimerTrackerManager::RefreshTimers() {
    // `InstantiateTracker` looks the record up by land id, so `landId` must equal the key under
    // which the store holds the construction.
    UpdateTimerType(TimerType::CONSTRUCTION, CityStore::Instance().userConstructions, &Construction::landId);
}

std::optional<TimerModelAssetInfo> ConstructionTimerTrackerManager::GetTimerModelAssetInfo(TimerType timerType,
                                                                                           int64_t landId) {
    // The speed-up screen shows the name, and plays the sound when the timer ends.
    const auto tracker = Trackers(timerType).Get(landId).As<ConstructionTimerTracker>();
    // A missing tracker and a tracker without a construction both end in "no info" below.
    const Ref<Construction> construction = tracker ? tracker->Model() : nullptr;
    if (!construction)
        return std::nullopt;
    const Ref<Building> building = ConstructionExtension::GetBuilding(*construction);
    // A building missing from the tables only costs the name. The sound is still set.
    return TimerModelAssetInfo{.name = building ? building->name : "",
                               .widgetData = DictionaryRef(),
                               .timerCompleteAudioString = "stinger.room.upgrade_complete"};
}

Ref<AbstractTimerTracker> ConstructionTimerTrackerManager::InstantiateTracker(const Ref<Object>&, TimerType,
                                                                              int64_t landId) {
    return New<ConstructionTimerTracker>(landId, CityStore::Instance().userConstructions.Get(landId));
}

// Unlike the construction manager, this one leaves `GetTimerModelAssetInfo` to the base class.
void ExplorationTimerTrackerManager::StartObserving() {
    Watch(CityStore::Instance().userExplorations);
    Watch(TimerStore::Instance().userHelpRequests);
}

void ExplorationTimerTrackerManager::RefreshTimers() {
    UpdateTimerType(TimerType::EXPLORATION, CityStore::Instance().userExplorations, &Exploration::landId);
}

Ref<AbstractTimerTracker> ExplorationTimerTrackerManager::InstantiateTracker(const Ref<Object>&, TimerType,
                                                                             int64_t landId) {
    // The record comes from the store, and the object passed in is ignored.
    return New<ExplorationTimerTracker>(landId, CityStore::Instance().userExplorations.Get(landId));
}

} // namespace Pellory
