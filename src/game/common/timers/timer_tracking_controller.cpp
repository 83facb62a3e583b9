/*
 * Connects each timer type to the manager that tracks it, and drives everything that depends on
 * time. Managers may register before the controller is created; they then wait in
 * `pendingRegistrations` until `OnCreate` adds them. `OnLateUpdate` lets a tick through about once
 * a second. A tick reads the server's time, checks the trackers if that time has jumped back,
 * notifies the observers and then runs the callbacks that are due.
 */
#include "game/common/timers/timer_tracking_controller.h"

#include "app/base_application.h"
#include "engine/data/type_registry.h"
#include "foundation/logging/logging.h"
#include "foundation/utility/base_utility.h"
#include "game/core/stores/time_sync_store.h"
#include "runtime/numeric.h"

namespace Pellory {

namespace {

std::vector<Ref<AbstractTimerTrackerManager>> pendingRegistrations;
const ResetOnRestart resetPendingRegistrations([] { pendingRegistrations.clear(); });

} // namespace

void TimerTrackingController::RegisterTimerTrackerManager(const Ref<AbstractTimerTrackerManager>& manager) {
    if (HasInstance() && Instance().IsCreated())
        Instance().AddManager(manager);
    else
        pendingRegistrations.push_back(manager);
}

Ref<AbstractTimerTracker> TimerTrackingController::GetTracker(TimerType timerType, int64_t id) const {
    return GetManager(timerType).GetTracker(timerType, id);
}

bool TimerTrackingController::IsTrackerAvailable(TimerType timerType) const {
    const Ref<AbstractTimerTrackerManager> manager = timerTrackerManagers.Get(timerType);
    // A type without a manager counts as unavailable here, whereas `GetTracker` throws for it.
    return manager && manager->GetCurrentAvailableState(timerType);
}

Ref<TimerTrackerMap> TimerTrackingController::GetTrackerObservableDictionary(TimerType timerType) const {
    const Ref<AbstractTimerTrackerManager> manager = timerTrackerManagers.Get(timerType);
    return manager ? manager->GetObservableTimerTrackerMap(timerType) : nullptr;
}

Ref<ScheduledCallback> TimerTrackingController::ScheduleCallback(TimerScheduledCallback callback, int64_t executeTime,
                                                                 const Ref<ScheduledCallback>& callbackToCancel) {
    // Cancels the old callback first, so a caller can move a callback to another time by passing
    // its previous handle.
    CancelScheduledCallback(callbackToCancel);
    const DateTime moment = BaseUtility::TimestampToDateTime(static_cast<double>(executeTime));
    const Ref<ScheduledCallback> handle = New<ScheduledCallback>(std::move(callback), moment);
    // Callbacks for the same moment share one set. Two calls with `executeTime` 100 give one map
    // entry with two handles.
    scheduledCallbacks[moment].Add(handle);
    return handle;
}

Ref<ScheduledCallback>
TimerTrackingController::ScheduleCallbackFromNow(TimerScheduledCallback callback, float offsetSeconds,
                                                 const Ref<ScheduledCallback>& callbackToCancel) {
    // Starts from the server's time and not the device's, because `RunDueCallbacks` compares with
    // the server's time. The conversion below keeps only whole seconds, so fractions of
    // `offsetSeconds` aren't exact.
    const double executeTime = TimeSyncStore::Instance().CurrentServerTimestamp() + offsetSeconds;
    return ScheduleCallback(std::move(callback), SaturatingCast<int64_t>(executeTime), callbackToCancel);
}

bool TimerTrackingController::CancelScheduledCallback(const Ref<ScheduledCallback>& handle) {
    if (!handle)
        return false;
    const auto callbacksAtSameTime = scheduledCallbacks.find(handle->callbackExecuteDateTime);
    if (callbacksAtSameTime == scheduledCallbacks.end())
        return false;
    callbacksAtSameTime->second.Remove(handle);
    // Removes empty sets, so that the map only has moments for which a callback is still
    // scheduled.
    if (callbacksAtSameTime->second.IsEmpty())
        scheduledCallbacks.erase(callbacksAtSameTime);
    return true;
}

void TimerTrackingController::PreSingletonInstanceClear() {
    // Goes through `managers` and not `timerTrackerManagers`, because `AddManager` also starts
    // managers that got none of their types. The list is emptied first, so a second call finds
    // nothing to stop.
    for (const Ref<AbstractTimerTrackerManager>& manager : std::exchange(managers, {}))
        manager->StopObserving();
}

void TimerTrackingController::OnCreate() {
    if (HasInstance() && TryInstance() != this) {
        Console::LogError(Format("{0}: Second instance awoken - destroying", Logging::GetLogPrefix(this)));
        SetEnabled(false);
        Node().Destroy();
        // Returns before the pending managers are taken, so that they stay with the first instance
        // or remain in the list for it.
        return;
    }
    // Sets the instance before adding managers, so that code that runs while they initialize can
    // already find the controller.
    SetInstance(this);
    for (const Ref<AbstractTimerTrackerManager>& manager : std::exchange(pendingRegistrations, {}))
        AddManager(manager);
}

void TimerTrackingController::OnStart() {
    if (BaseApplication* application = BaseApplication::TryInstance()) {
        application->OnApplicationPaused.Add({this, &TimerTrackingController::OnPause});
        application->OnApplicationResumed.Add({this, &TimerTrackingController::OnResume});
    }
    for (const Ref<AbstractTimerTrackerManager>& manager : timerTrackerManagers.Values())
        manager->RefreshTimers();
}

void TimerTrackingController::OnLateUpdate() {
    if (!TimeSyncStore::TryInstance())
        return;
    const DateTime now = DateTime::UtcNow();
    // Uses the absolute difference. Otherwise, if the device's clock is set back, all timers would stop until the clock
    // reaches the old time again.
    if ((now - lastTickTime).Abs().TotalSeconds() < TIMER_REFRESH_INTERVAL)
        return;
    // Stores the actual time instead of adding the interval, so a long frame causes one tick and
    // not several. After a tick at 10.0 and a next update at 13.4, there is one tick, and the
    // following one is due at 14.4.
    lastTickTime = now;
    const DateTime serverTime = TimeSyncStore::Instance().CurrentServerTime();
    // Positive only if the server's time went back: from 500 to 460 gives 40, which is above the
    // tolerance, and from 500 to 501 gives -1. On the first tick the value is far below zero,
    // because `lastServerTime` starts at the minimum.
    const double secondsGoneBack = (lastServerTime - serverTime).TotalSeconds();
    lastServerTime = serverTime;
    // Updates all timers if the server's time has gone back by much. Timers that seemed to have finished may have to
    // run again, but they no longer receive ticks.
    if (secondsGoneBack > CLOCK_CHANGE_TOLERANCE)
        CheckTimers();
    // Observers come before the callbacks, so a callback that an observer schedules for a time
    // already reached still runs in this tick.
    NotifyTickObservers();
    RunDueCallbacks(serverTime);
}

void TimerTrackingController::AddManager(const Ref<AbstractTimerTrackerManager>& manager) {
    managers.push_back(manager);
    for (const TimerType timerType : manager->ManagedTimerTypes()) {
        // The first manager keeps a type. If one manager has types 1 and 2, and a later one has 2
        // and 3, the later one gets only 3 and an error is logged for 2. It is still initialized
        // and started below.
        if (!timerTrackerManagers.TryAdd(timerType, manager)) {
            Logging::LogError(
                "TimerTrackingController: Attempting to register multiple TimerTrackingManagers for TimerType:{0}",
                timerType);
        }
    }
    manager->Initialize();
    manager->StartObserving();
}

void TimerTrackingController::CheckTimers() {
    // Exceptions are only logged, so that the other managers' timers are still checked.
    for (const Ref<AbstractTimerTrackerManager>& manager : timerTrackerManagers.Values())
        RunAndLogErrors(this, [&] { manager->OnResume(); });
}

void TimerTrackingController::RunDueCallbacks(DateTime now) {
    // Runs only the callbacks that are due now, and not those that they schedule. Otherwise the loop might never end,
    // because each callback may schedule another one for a time in the past.
    std::vector<Ref<ScheduledCallback>> due;
    for (const auto& [moment, handles] : scheduledCallbacks) {
        // The map is sorted by time, so nothing after this entry can be due. With `now` at 100 and
        // entries for 90, 100 and 105, the first two are collected.
        if (moment > now)
            break;
        due.insert(due.end(), handles.begin(), handles.end());
    }
    for (const Ref<ScheduledCallback>& handle : due) {
        // A callback that ran earlier in this loop may have cancelled this one, which is still in
        // `due`.
        if (!IsScheduled(handle))
            continue;
        try {
            handle->callback();
        } catch (const std::exception& error) {
            Logging::LogError("Failed to invoke scheduled callback ({0}): {1}", handle->callback.Owner(), error.what());
        }
        // Removes the handle after an exception too, so that a failing callback isn't repeated at
        // every tick. Does no harm if the callback has cancelled itself.
        CancelScheduledCallback(handle);
    }
}

bool TimerTrackingController::IsScheduled(const Ref<ScheduledCallback>& handle) const {
    const auto callbacksAtSameTime = scheduledCallbacks.find(handle->callbackExecuteDateTime);
    return callbacksAtSameTime != scheduledCallbacks.end() && callbacksAtSameTime->second.Contains(handle);
}

void TimerTrackingController::OnResume() {
    // Updates the trackers before ticks begin again, since none arrived while the controller was
    // disabled.
    CheckTimers();
    SetEnabled(true);
}

std::optional<TimerModelAssetInfo> TimerTrackerExtension::GetModelAssetInfo(const AbstractTimerTracker& tracker) {
    const TimerType timerType = tracker.GetTimerType();
    // Throws `KeyNotFoundError` if the tracker's type has no manager; it doesn't return an empty
    // value then.
    return TimerTrackingController::Instance().GetManager(timerType).GetTimerModelAssetInfo(timerType, tracker.Id());
}

const Registration timerTrackingController([](TypeRegistry& types) { types.Add<TimerTrackingController>(); });

} // namespace Pellory
