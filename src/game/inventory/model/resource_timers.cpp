/*
 * Connects the timers for energy and produced resources to the records in `ResourceStore`. The
 * trackers compute their times from the record on each call, and the managers name the dictionary
 * to watch and to build timers from.
 */
#include "game/inventory/model/resource_timers.h"

#include "game/inventory/model/resource_store.h"
#include "game/inventory/model/user_energy_extension.h"
#include "game/inventory/model/user_resource_extension.h"
#include "runtime/numeric.h"

namespace Pellory {

// Rounds up, so the timer doesn't show 0 while a fraction of a second is left. Without a record,
// the result is 0.
int EnergyTimerTracker::GetTimeRemaining() const {
    return model ? CeilToInt(UserEnergyExtension::GetTimeToFull(*model).TotalSeconds()) : 0;
}

int64_t EnergyTimerTracker::FinishTime() const {
    return model ? UserEnergyExtension::GetTimeWhenFullInSeconds(*model) : 0;
}

int ProducedResourceTimerTracker::GetTimeRemaining() const {
    return model ? CeilToInt(UserResourceExtension::GetTimeToFullFromNow(*model).TotalSeconds()) : 0;
}

// Measured from the start of the production, whereas `GetTimeRemaining` measures from now.
int ProducedResourceTimerTracker::GetDuration() const {
    return model ? CeilToInt(UserResourceExtension::GetTimeToFullFromProductionStartTime(*model).TotalSeconds()) : 0;
}

int64_t ProducedResourceTimerTracker::FinishTime() const {
    return model ? UserResourceExtension::GetTimeWhenFullInSeconds(*model) : 0;
}

void EnergyTimerTrackerManager::StartObserving() {
    Watch(ResourceStore::Instance().userEnergy);
}

void EnergyTimerTrackerManager::RefreshTimers() {
    UpdateTimerType(TimerType::ENERGY, ResourceStore::Instance().userEnergy, &UserEnergy::energyType);
}

void ProducedResourceTimerTrackerManager::StartObserving() {
    // This dictionary changes not only with server updates but also whenever `ProduceSince` adds
    // production.
    Watch(ResourceStore::Instance().serverResources);
}

void ProducedResourceTimerTrackerManager::RefreshTimers() {
    UpdateTimerType(TimerType::RESOURCE, ResourceStore::Instance().serverResources, &UserResource::resourceType);
}

} // namespace Pellory
