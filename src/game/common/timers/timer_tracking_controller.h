#pragma once

#include "foundation/singletons/singleton_behaviour.h"
#include "game/common/timers/abstract_timer_tracker_manager.h"
#include "runtime/hash_set.h"

#include <map>

namespace Pellory {

using TimerScheduledCallback = Callback<>;

/// A place in the controller's schedule. Hand it back to cancel it.
struct ScheduledCallback : Object {
    ScheduledCallback(TimerScheduledCallback callback, DateTime moment)
        : callback(std::move(callback)), callbackExecuteDateTime(moment) {}

    const TimerScheduledCallback callback;
    /// On the server's clock.
    const DateTime callbackExecuteDateTime;
};

/// Finds the tracker of any timer, gives all of them one tick a second, and runs callbacks at given moments.
/// It rests while the application is paused. Create it after the stores, which its managers observe.
class TimerTrackingController : public SingletonBehaviour<TimerTrackingController> {
public:
    static constexpr double TIMER_REFRESH_INTERVAL = 1;
    /// By as many seconds the server's time may seem to go back, since answers take their time.
    static constexpr double CLOCK_CHANGE_TOLERANCE = 30;

    /// Until there is a controller the manager waits for it.
    static void RegisterTimerTrackerManager(const Ref<AbstractTimerTrackerManager>& manager);

    /// These two throw `KeyNotFoundError` for a type that no manager serves.
    AbstractTimerTrackerManager& GetManager(TimerType timerType) const { return *timerTrackerManagers.At(timerType); }
    Ref<AbstractTimerTracker> GetTracker(TimerType timerType, int64_t id) const;

    bool IsTrackerAvailable(TimerType timerType) const;
    /// Null for a type that no manager serves.
    Ref<TimerTrackerMap> GetTrackerObservableDictionary(TimerType timerType) const;

    void ObserveTicks(const ObserverCallback<>& callback) { tickObservable.Observe(callback); }
    void RemoveTickObservation(const ObserverCallback<>& callback) { tickObservable.RemoveObservation(callback); }
    void ClearTickObservation() { tickObservable.ClearObservation(); }
    void NotifyTickObservers() const { tickObservable.NotifyObserversSafe(); }

    /// Runs the callback at the first tick from a timestamp of the server's on, unless its owner has gone.
    Ref<ScheduledCallback> ScheduleCallback(TimerScheduledCallback callback, int64_t executeTime,
                                            const Ref<ScheduledCallback>& callbackToCancel = nullptr);
    Ref<ScheduledCallback> ScheduleCallbackFromNow(TimerScheduledCallback callback, float offsetSeconds,
                                                   const Ref<ScheduledCallback>& callbackToCancel = nullptr);
    /// False for null, and when nothing is scheduled for the handle's moment.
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
    /// Also holds a manager whose types were all taken.
    std::vector<Ref<AbstractTimerTrackerManager>> managers;
    Dictionary<TimerType, Ref<AbstractTimerTrackerManager>> timerTrackerManagers;
    SimpleObservable<> tickObservable;
};

class TimerTrackerExtension {
public:
    static std::optional<TimerModelAssetInfo> GetModelAssetInfo(const AbstractTimerTracker& tracker);
};

} // namespace Pellory
