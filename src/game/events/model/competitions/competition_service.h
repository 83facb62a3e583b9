#pragma once

#include "game/common/records/timer_state.h"
#include "net/remote_callbacks.h"
#include "observation/simple_observable.h"

namespace Engine {
class Routine;
}

namespace Pellory {

class AbstractTimerTracker;

/// Tells its observers one second after a phase of any instance has run out.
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
    Routine NotifySoon();
    void WatchNextPhase();
    void OnTimerStateChange(TimerState state);
    void StopWatchingTimer();

    SimpleObservable<> observable;
    Handle<AbstractTimerTracker> nextUpdatingTimerTracker;
};

class CompetitionService {
public:
    /// It watches the present store, so a restart ends it.
    static CompetitionPhaseObservable& GetCompetitionPhaseObservable();

    /// Asks the server for what has changed.
    static void Poll(RemoteSuccessCallback<> success = {}, RemoteFailureCallback<> failure = {});

    /// The phase countdown that finishes first, or null.
    static Ref<AbstractTimerTracker> GetNextUpdatingTimerTracker();
};

} // namespace Pellory
