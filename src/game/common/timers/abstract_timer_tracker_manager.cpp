#include "game/common/timers/abstract_timer_tracker_manager.h"

#include "runtime/hash_set.h"

namespace Pellory {

AbstractTimerTrackerManager::AbstractTimerTrackerManager(std::vector<TimerType> timerTypes)
    : managedTimerTypes(std::move(timerTypes)) {}

void AbstractTimerTrackerManager::Initialize() {
    for (const TimerType timerType : managedTimerTypes) {
        managedTimers.Set(timerType, New<TimerTrackerMap>());
        managerTrx.Add(Trackers(timerType));
        managedTimerAvailability.Set(timerType, false);
    }
}

Ref<TimerTrackerMap> AbstractTimerTrackerManager::GetObservableTimerTrackerMap(TimerType timerType) const {
    return managedTimers.Get(timerType);
}

Ref<AbstractTimerTracker> AbstractTimerTrackerManager::GetTracker(TimerType timerType, int64_t id) {
    TimerTrackerMap& trackers = Trackers(timerType);
    if (const Ref<AbstractTimerTracker> existingTracker = trackers.Get(id))
        return existingTracker;
    const Ref<AbstractTimerTracker> newTracker = InstantiateTracker(/*model=*/nullptr, timerType, id);
    if (newTracker)
        trackers.Put(id, newTracker);
    return newTracker;
}

void AbstractTimerTrackerManager::OnResume() {
    for (const TimerType timerType : managedTimerTypes) {
        TimerTrackerMap& trackers = Trackers(timerType);
        bool changed = false;
        {
            const TransactionScope transaction(trackers);
            for (const Ref<AbstractTimerTracker>& tracker : trackers.Values()) {
                // An observer of another tracker may have removed this one during the loop. A removed tracker must not
                // start again.
                if (tracker->State() != TimerState::STATE_CLEANED)
                    changed |= tracker->CheckState();
            }
        }
        // The transaction has only notified the map's observers if trackers were added or removed.
        if (changed)
            trackers.NotifyObservers();
    }
}

void AbstractTimerTrackerManager::Watch(IObservable<>& source) {
    observations.Observe(source, {this, &AbstractTimerTrackerManager::RefreshTimers});
}

void AbstractTimerTrackerManager::UpdateTimerType(TimerType timerType, const std::vector<TimedModel>& models,
                                                  const TrackerTest& isTrackerValid) {
    TimerTrackerMap& trackers = Trackers(timerType);
    bool changed = false;
    {
        const TransactionScope transaction(trackers);
        RemoveStaleTrackers(timerType, models, isTrackerValid);
        changed = UpdateTrackerAvailability(timerType);
        for (const auto& [id, model] : models)
            changed |= UpdateOrAddTracker(timerType, id, model);
    }
    // The transaction has only notified the map's observers if trackers were added or removed.
    if (changed)
        trackers.NotifyObservers();
}

bool AbstractTimerTrackerManager::UpdateTrackerAvailability(TimerType timerType) {
    // For example, research is available while no research is running or waiting to be completed.
    const bool isAvailable = GetCurrentAvailableState(timerType);
    const bool wasAvailable = std::exchange(managedTimerAvailability[timerType], isAvailable);
    if (isAvailable == wasAvailable)
        return false;
    // During a transaction, such as that of `UpdateTimerType`, this does nothing. `UpdateTimerType` notifies the
    // observers afterwards.
    Trackers(timerType).NotifyObservers();
    return true;
}

void AbstractTimerTrackerManager::RemoveTracker(TimerType timerType, int64_t id) {
    TimerTrackerMap& trackers = Trackers(timerType);
    if (const Ref<AbstractTimerTracker> tracker = trackers.Get(id)) {
        tracker->Clean();
        trackers.Remove(id);
    }
}

bool AbstractTimerTrackerManager::UpdateOrAddTracker(TimerType timerType, int64_t id, const Ref<Object>& model) {
    TimerTrackerMap& trackers = Trackers(timerType);
    if (const Ref<AbstractTimerTracker> tracker = trackers.Get(id))
        return tracker->UpdateModel(model);
    if (const Ref<AbstractTimerTracker> tracker = InstantiateTracker(model, timerType, id))
        trackers.Put(id, tracker);
    // The caller needn't notify the map's observers, because the map itself notifies them of a new tracker.
    return false;
}

void AbstractTimerTrackerManager::RemoveStaleTrackers(TimerType timerType, const std::vector<TimedModel>& models,
                                                      const TrackerTest& isTrackerValid) {
    HashSet<int64_t> modelIds;
    for (const TimedModel& model : models)
        modelIds.Add(model.id);
    const auto isValid = [&](int64_t id) { return isTrackerValid ? isTrackerValid(id) : modelIds.Contains(id); };
    std::vector<int64_t> staleIds = Trackers(timerType).Keys();
    std::erase_if(staleIds, isValid);
    for (const int64_t id : staleIds)
        RemoveTracker(timerType, id);
}

} // namespace Pellory
