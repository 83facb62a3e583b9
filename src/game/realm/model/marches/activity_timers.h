#pragma once

#include "game/realm/model/alerts/realm_timer_tracker_manager.h"
#include "game/realm/records/activity.h"

namespace Pellory {

/// Counts down to an activity's scheduled time. Once the activity has started, counts down to its end.
class ActivityTimerTracker : public TimerTrackerOf<Activity> {
public:
    ActivityTimerTracker(int64_t id, TimerType timerType, Ref<Activity> activity)
        : TimerTrackerOf(id, timerType, std::move(activity)) {}

    int GetDuration() const override;
    int64_t FinishTime() const override;
    bool IsStarted() const override;
    bool IsDynamicSpeedupCost() const override { return false; }
};

/// Keeps a timer tracker for each activity in the realm store.
class ActivityTimerTrackerManager : public RealmTimerTrackerManager {
public:
    static const Dictionary<ActivityType, TimerType> activityTypeToTimerType;

    ActivityTimerTrackerManager() : RealmTimerTrackerManager(activityTypeToTimerType.Values()) {}

    /// Throws `KeyNotFoundError` if activities of this type have no timer.
    static TimerType ConvertActivityTypeToTimerType(ActivityType type) { return activityTypeToTimerType.At(type); }

    void StartObserving() override;
    void RefreshTimers() override;

protected:
    Ref<AbstractTimerTracker> InstantiateTracker(const Ref<Object>& model, TimerType timerType, int64_t id) override;
    void OnRealmStorePaused() override;
    void OnRealmStoreResumed() override;

private:
    void RefreshTimersDiff(const Dictionary<RealmKey, Ref<Activity>>& diff);
    void UpdateOrCreateTracker(const Ref<Activity>& activity);
    /// Returns the trackers that don't belong to any activity in `RealmStore::userActivities`.
    std::vector<Ref<AbstractTimerTracker>> OtherPlayersTrackers() const;
};

} // namespace Pellory
