#pragma once

#include "game/common/timers/timer_tracking_controller.h"
#include "game/common/toasts/toast_producer.h"
#include "observation/observable_dictionary.h"

namespace Pellory {

/// Base of the producers that announce a timer which has become free or has finished. It watches only the
/// records that change while it produces, and each of them once.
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

    /// The records are by the ids of their timers.
    void Watch(Records& records, TimerType timerType) {
        const auto onUpdate = [this, &records, timerType](const typename Records::Map& diff) {
            // Changes may come before the scene that holds the controller.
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
            // A land and a perk keep their ids for the next level, which is announced as well.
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
        // The player may complete it before its turn.
        const auto isOutdated = [tracker = observation.tracker] {
            return !tracker || !CanToastTimerState(tracker->State());
        };
        if (const Ref<Record> record = observation.tracker.template As<TimerTrackerOf<Record>>()->Model())
            ProduceReadyToCompleteToast(*record, isOutdated);
    }

    Dictionary<int64_t, StateObservation> timerStateObservations;
};

} // namespace Pellory
