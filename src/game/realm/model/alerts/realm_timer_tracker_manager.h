#pragma once

#include "game/common/timers/abstract_timer_tracker_manager.h"

namespace Pellory {

struct RealmObject;

/// Base of the managers of marches and activities. There are many of those, so they follow the store's diffs.
class RealmTimerTrackerManager : public AbstractTimerTrackerManager {
protected:
    using AbstractTimerTrackerManager::AbstractTimerTrackerManager;

    void ObservePauses();
    /// Only the player's own are tracked through a pause. The others are not cleaned, so a screen keeps its countdown.
    virtual void OnRealmStorePaused() = 0;
    virtual void OnRealmStoreResumed() = 0;

    void UpdateAvailabilities();
    /// Gives the object to its tracker, or to a new one. A change of state counts as a change of the type's map.
    void Track(TimerType timerType, const Ref<RealmObject>& object);
};

} // namespace Pellory
