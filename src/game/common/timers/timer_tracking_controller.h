#pragma once

#include "foundation/singletons/singleton_behaviour.h"
#include "game/common/timers/abstract_timer_tracker_manager.h"
#include "runtime/hash_set.h"

#include <map>

namespace Pellory {

using TimerScheduledCallback = Callback<>;

/// A callback that the controller runs at a certain time. Pass it to `CancelScheduledCallback` to cancel it.
struct ScheduledCallback : Object {
    ScheduledCallback(TimerScheduledCallback callback, DateTime moment)
        : callback(std::move(callback)), callbackExecuteDateTime(moment) {}

    const TimerScheduledCallback callback;
    /// The time from which the callback is due, by the server's clock.
    const DateTime callbackExecuteDateTime;
};

/// Finds the tracker of any timer, notifies the running trackers once a second, and runs scheduled callbacks. It is
/// disabled while the application is paused. Create it after the stores, because its managers observe them.
class TimerTrackingController : public SingletonBehaviour<TimerTrackingController> {
public:
    static constexpr double TIMER_REFRESH_INTERVAL = 1;
    /// If the server's time goes back by more seconds than this, all trackers update their states. Smaller changes are
    /// normal, since answers take different times to arrive.
    static constexpr double CLOCK_CHANGE_TOLERANCE = 30;

    /// Registers a manager. If the controller doesn't exist yet, the manager is registered as soon as it does.
    static void RegisterTimerTrackerManager(const Ref<AbstractTimerTrackerManager>& manager);

    /// This and the next function throw `KeyNotFoundError` if no manager is responsible for the type.
    AbstractTimerTrackerManager& GetManager(TimerType timerType) const { return *timerTrackerManagers.At(timerType); }
    Ref<AbstractTimerTracker> GetTracker(TimerType timerType, int64_t id) const;

    bool IsTrackerAvailable(TimerType timerType) const;
    /// Returns the trackers of this type, or null if no manager is responsible for the type.
    Ref<TimerTrackerMap> GetTrackerObservableDictionary(TimerType timerType) const;

    void ObserveTicks(const ObserverCallback<>& callback) { tickObservable.Observe(callback); }
    void RemoveTickObservation(const ObserverCallback<>& callback) { tickObservable.RemoveObservation(callback); }
    void ClearTickObservation() { tickObservable.ClearObservation(); }
    void NotifyTickObservers() const { tickObservable.NotifyObserversSafe(); }

    /// Schedules a callback for the first tick at or after `executeTime`, which is a timestamp of the server. The
    /// callback doesn't run if its owner no longer exists. `callbackToCancel` is cancelled if it isn't null.
    Ref<ScheduledCallback> ScheduleCallback(TimerScheduledCallback callback, int64_t executeTime,
                                            const Ref<ScheduledCallback>& callbackToCancel = nullptr);
    Ref<ScheduledCallback> ScheduleCallbackFromNow(TimerScheduledCallback callback, float offsetSeconds,
                                                   const Ref<ScheduledCallback>& callbackToCancel = nullptr);
    /// Cancels a scheduled callback. Does nothing if `handle` is null, or if the callback has already run or been
    /// cancelled. Returns false if `handle` is null, or if no callback is scheduled for its time.
    bool CancelScheduledCallback(const Ref<ScheduledCallback>& handle);

    void PreSingletonInstanceClear() override;

protected:
    void OnCreate() override;
    void OnStart() override;
    void OnLateUpdate() override;

private:
    void AddManager(const Ref<AbstractTimerTrackerManager>& manager);
    void CheckTimers();
    void RunDueCallbacks(DateTime now);
    bool IsScheduled(const Ref<ScheduledCallback>& handle) const;
    void OnPause() { SetEnabled(false); }
    void OnResume();

    DateTime lastTickTime = DateTime::MinValue();
    DateTime lastServerTime = DateTime::MinValue();
    std::map<DateTime, HashSet<Ref<ScheduledCallback>>> scheduledCallbacks;
    /// All registered managers. `timerTrackerManagers` may lack some of them, because it contains only one manager for
    /// each timer type.
    std::vector<Ref<AbstractTimerTrackerManager>> managers;
    Dictionary<TimerType, Ref<AbstractTimerTrackerManager>> timerTrackerManagers;
    SimpleObservable<> tickObservable;
};

class TimerTrackerExtension {
public:
    static std::optional<TimerModelAssetInfo> GetModelAssetInfo(const AbstractTimerTracker& tracker);
};

} // namespace Pellory
