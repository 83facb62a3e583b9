/*
 * Turns the timers of the configured types into one number: `Observe` fetches a dictionary of
 * trackers per type and watches it, and `UpdateBadgeCount` flattens the kept dictionaries and
 * counts the ready trackers.
 */
#include "game/common/badges/ready_timer_badge_data_source.h"

#include "game/common/timers/timer_tracking_controller.h"
#include "runtime/fields.h"

namespace Pellory {

void ReadyTimerBadgeDataSource::Describe(Fields<ReadyTimerBadgeDataSource>& fields) {
    fields.Inherit<AbstractBadgeDataSource>().Add("types", &ReadyTimerBadgeDataSource::types);
}

bool ReadyTimerBadgeDataSource::CanObserve() const {
    return TimerTrackingController::TryInstance() != nullptr;
}

void ReadyTimerBadgeDataSource::Observe() {
    // Without this, a repeated call would add each dictionary again and its timers would count
    // twice.
    timers.clear();
    for (const TimerType type : types) {
        timers.push_back(TimerTrackingController::Instance().GetTrackerObservableDictionary(type));
        Watch(*timers.back());
    }
}

void ReadyTimerBadgeDataSource::UpdateBadgeCount() {
    std::vector<Ref<AbstractTimerTracker>> trackers;
    for (const Ref<TimerTrackerMap>& timersOfType : timers) {
        for (const auto& [id, tracker] : *timersOfType)
            trackers.push_back(tracker);
    }
    // Receives the unready trackers too. With three timers, one of them ready, the count is 1.
    WatchTimers(trackers);
    SetCount(static_cast<int>(std::ranges::count_if(trackers, &AbstractTimerTracker::IsReadyToComplete)));
}

} // namespace Pellory
