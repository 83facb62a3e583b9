#pragma once

#include "game/common/timers/abstract_timer_tracker_manager.h"

namespace Pellory {

struct RealmObject;

/// Base of the managers that track the timers of marches and activities. The city can have many marches and activities,
/// so after a change of the store, a manager usually updates only the trackers of those that have changed.
class RealmTimerTrackerManager : public AbstractTimerTrackerManager {
protected:
    using AbstractTimerTrackerManager::AbstractTimerTrackerManager;

    void ObservePauses();
    /// Called when the realm store is paused. The manager forgets its trackers of other players' marches or activities.
    /// These trackers keep counting down, because a screen may still show them.
    virtual void OnRealmStorePaused() = 0;
    virtual void OnRealmStoreResumed() = 0;

    void MarkTimerTypesAsAvailable();
    /// Passes the object to its tracker, or creates a tracker. If an existing tracker changes its state, this also
    /// notifies the observers of the tracker map.
    void Track(TimerType timerType, const Ref<RealmObject>& object);
};

} // namespace Pellory
