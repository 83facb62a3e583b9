/*
 * Connects the trackers to the realm store. It registers the pause and resume handlers together
 * with their removal, and passes single objects to their trackers.
 */
#include "game/realm/model/alerts/realm_timer_tracker_manager.h"

#include "game/realm/model/realm_store.h"

namespace Pellory {

void RealmTimerTrackerManager::ObservePauses() {
    RealmStore& store = RealmStore::Instance();
    const Callback<> onPaused{this, &RealmTimerTrackerManager::OnRealmStorePaused};
    const Callback<> onResumed{this, &RealmTimerTrackerManager::OnRealmStoreResumed};
    store.OnPaused.Add(onPaused);
    store.OnResumed.Add(onResumed);
    // Holds copies of both callbacks, because the locals are gone when this runs.
    const auto stopObserving = [&store, onPaused, onResumed] {
        store.OnPaused.Remove(onPaused);
        store.OnResumed.Remove(onResumed);
    };
    observations.Add(/*removal=*/{&store, stopObserving});
}

void RealmTimerTrackerManager::MarkTimerTypesAsAvailable() {
    for (const TimerType timerType : ManagedTimerTypes())
        UpdateTrackerAvailability(timerType);
}

void RealmTimerTrackerManager::Track(TimerType timerType, const Ref<RealmObject>& object) {
    const int64_t id = object->objectId;
    // The tracker put back is the one already in the map, so only a forced diff can report its new
    // state.
    if (UpdateOrAddTracker(timerType, id, object))
        Trackers(timerType).Put(id, Trackers(timerType).At(id), /*forceDiff=*/true);
}

} // namespace Pellory
