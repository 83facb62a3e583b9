#pragma once

#include "game/common/timers/timer_tracking_controller.h"
#include "game/common/toasts/toast_producer.h"
#include "observation/observable_dictionary.h"

namespace Pellory {

/// Base of the producers that show a toast when a timer has finished, or when the player can finish it without paying.
/// Each timer gets at most one toast. A timer that already existed when the game was started gets one only if its
/// record changes afterwards.
template <class Record>
class TimerToastProducer : public AbstractToastProducer {
public:
    void StopProducing() override {
        AbstractToastProducer::StopProducing();
        for (const auto& [id, observation] : std::exchange(timerStateObservations, {}))
            observation.End();
    }

protected:
    using Records = ObservableDictionary<int64_t, Ref<Record>>;

    /// Observes the records and the timers that belong to them. The keys of `records` must be the ids of the timers.
    void Watch(Records& records, TimerType timerType) {
        const auto onUpdate = [this, &records, timerType](const typename Records::Map& diff) {
            // Ignores changes of the records before the scene with the `TimerTrackingController` is loaded.
            if (const TimerTrackingController* timers = TimerTrackingController::TryInstance()) {
                for (const auto& [id, previous] : diff)
                    OnRecordUpdate(records.Contains(id), *timers->GetTracker(timerType, id));
            }
        };
        observations.ObserveDiff(records, {this, onUpdate});
    }

    virtual void ProduceReadyToCompleteToast(const Record& record, const Callback<bool()>& isOutdated) = 0;

private:
    struct StateObservation {
        Handle<AbstractTimerTracker> tracker;
        ObserverCallback<TimerState> observer;

        void End() const {
            if (tracker)
                tracker->RemoveStateObservation(observer);
        }
    };

    static bool CanToastTimerState(TimerState state) {
        return state == TimerState::STATE_FREE || state == TimerState::STATE_FINISHED;
    }

    void OnRecordUpdate(bool exists, AbstractTimerTracker& tracker) {
        const int64_t id = tracker.Id();
        if (!exists || CanToastTimerState(tracker.State())) {
            timerStateObservations.Get(id).End();
            // Keeps the ended observation until the record is removed, so that the timer gets no second toast. After
            // that, another timer may have the same id, for example when the next level of a room is built. It then
            // gets its own toast.
            if (!exists)
                timerStateObservations.Remove(id);
        } else if (!timerStateObservations.Contains(id)) {
            const ObserverCallback<TimerState> observer{
                this, [this, id](TimerState state) { OnTimerStateUpdate(id, state); }};
            timerStateObservations.Add(id, {&tracker, observer});
            tracker.ObserveState(observer);
        }
    }

    void OnTimerStateUpdate(int64_t id, TimerState state) {
        if (!CanToastTimerState(state))
            return;
        const StateObservation observation = timerStateObservations.At(id);
        observation.End();
        // The player may complete the timer before the toast is shown. The toast is then skipped.
        const auto isOutdated = [tracker = observation.tracker] {
            return !tracker || !CanToastTimerState(tracker->State());
        };
        if (const Ref<Record> record = observation.tracker.template As<TimerTrackerOf<Record>>()->Model())
            ProduceReadyToCompleteToast(*record, isOutdated);
    }

    Dictionary<int64_t, StateObservation> timerStateObservations;
};

} // namespace Pellory
