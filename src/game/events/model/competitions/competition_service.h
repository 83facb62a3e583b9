#pragma once

#include "game/common/records/timer_state.h"
#include "net/remote_callbacks.h"
#include "observation/simple_observable.h"

namespace Engine {
class Routine;
}

namespace Pellory {

class AbstractTimerTracker;

/// Notifies its observers when a phase of any competition instance has ended. This happens one second after the phase's
/// timer has finished.
class CompetitionPhaseObservable : public Object, public IObservable<> {
public:
    void Observe(const ObserverCallback<>& callback) override { observable.Observe(callback); }
    void RemoveObservation(const ObserverCallback<>& callback) override { observable.RemoveObservation(callback); }
    bool HasObserver(const ObserverCallback<>& callback) const override { return observable.HasObserver(callback); }
    void ClearObservation() { observable.ClearObservation(); }
    void NotifyObservers() const { observable.NotifyObserversSafe(); }

protected:
    void OnConstructed() override;

private:
    Routine NotifyAfterDelay();
    void WatchNextPhase();
    void OnTimerStateChange(TimerState state);
    void StopWatchingTimer();

    SimpleObservable<> observable;
    Handle<AbstractTimerTracker> nextUpdatingTimerTracker;
};

class CompetitionService {
public:
    /// Returns the observable that all callers share. It lives until a restart.
    static CompetitionPhaseObservable& GetCompetitionPhaseObservable();

    /// Asks the server for changes to the competition instances.
    static void Poll(RemoteSuccessCallback<> success = {}, RemoteFailureCallback<> failure = {});

    /// Returns the tracker of the phase that ends first among all competition instances, or null.
    static Ref<AbstractTimerTracker> GetNextUpdatingTimerTracker();
};

} // namespace Pellory
