/*
 * Polls the server for competition instances and tells observers when a phase ends. One shared
 * observable watches only the tracker that finishes first. When this finishes, it waits, notifies,
 * and picks the next tracker, so the cycle continues by itself. A change to the store's instances
 * also makes it choose again.
 */
#include "game/events/model/competitions/competition_service.h"

#include "engine/frame/routine.h"
#include "game/common/timers/abstract_timer_tracker.h"
#include "game/core/api/poll_api.h"
#include "game/events/model/competitions/competition_instance_extension.h"
#include "game/events/model/competitions/competition_store.h"
#include "net/remote_client_utility.h"

namespace Pellory {
namespace {

Ref<CompetitionPhaseObservable> competitionPhaseObservable;
// The next request after a restart creates a new observable, which subscribes to the store again.
// Callers must not hold on to the old one.
const ResetOnRestart resetPhaseObservable([] { competitionPhaseObservable = nullptr; });

} // namespace

void CompetitionPhaseObservable::OnConstructed() {
    // A new or changed instance may end earlier than the phase being watched. The store must exist
    // before the observable is created.
    CompetitionStore::Instance().competitionInstances.Observe({this, &CompetitionPhaseObservable::WatchNextPhase});
    WatchNextPhase();
}

// Notifies the observers that a phase has ended. Waits one second before that, because the phase's tracker can finish
// up to a second before the phase really ends.
Routine CompetitionPhaseObservable::NotifyAfterDelay() {
    // The delay also matters for the choice of the next timer: the phase is derived from the
    // server's clock, so if the timer finished 0.4 seconds early, choosing at once would find the
    // same phase again.
    co_await Seconds(1);
    NotifyObservers();
    WatchNextPhase();
}

void CompetitionPhaseObservable::WatchNextPhase() {
    StopWatchingTimer();
    if (const Ref<AbstractTimerTracker> tracker = CompetitionService::GetNextUpdatingTimerTracker()) {
        // Set before observing, because the callback can already run during `ObserveState` if the
        // timer has finished, and `StopWatchingTimer` needs this field to remove the observation.
        nextUpdatingTimerTracker = tracker;
        tracker->ObserveState({this, &CompetitionPhaseObservable::OnTimerStateChange}, /*immediate=*/true);
    }
}

void CompetitionPhaseObservable::OnTimerStateChange(TimerState state) {
    if (state != TimerState::STATE_FINISHED)
        return;
    RunningRoutine::Start(this, NotifyAfterDelay());
    StopWatchingTimer();
}

void CompetitionPhaseObservable::StopWatchingTimer() {
    // Empties the field first, so that a repeated call does nothing. `WatchNextPhase` can thus
    // call this even when no timer is watched.
    const Handle<AbstractTimerTracker> tracker = std::exchange(nextUpdatingTimerTracker, nullptr);
    if (tracker)
        tracker->RemoveStateObservation({this, &CompetitionPhaseObservable::OnTimerStateChange});
}

CompetitionPhaseObservable& CompetitionService::GetCompetitionPhaseObservable() {
    if (!competitionPhaseObservable)
        competitionPhaseObservable = New<CompetitionPhaseObservable>();
    return *competitionPhaseObservable;
}

void CompetitionService::Poll(RemoteSuccessCallback<> success, RemoteFailureCallback<> failure) {
    const CompetitionStore& store = CompetitionStore::Instance();
    // The known ids and the last update date tell the server what the client already has.
    PollAPI::PollCompetitions(
        store.competitionInstances.Keys(), store.lastInstanceUpdatedDate, success,
        [failure](const Value& data, const std::string& message) {
            RemoteClientUtility::LogFailure(data, message);
            failure(data, message);
        },
        /*retry=*/true);
}

Ref<AbstractTimerTracker> CompetitionService::GetNextUpdatingTimerTracker() {
    // Finds the current phase that ends first, among all competitions. Returns its tracker.
    Ref<AbstractTimerTracker> earliestTracker;
    for (const Ref<CompetitionInstance>& instance : CompetitionStore::Instance().competitionInstances.Values()) {
        const Ref<AbstractTimerTracker> tracker = CompetitionInstanceExtension::GetTimerTracker(*instance);
        // Instances without a tracker are skipped. With finish times 50, 30 and 30, the first 30
        // replaces 50 and the second doesn't replace it, because the comparison is strict.
        if (tracker && (!earliestTracker || tracker->FinishTime() < earliestTracker->FinishTime()))
            earliestTracker = tracker;
    }
    return earliestTracker;
}

} // namespace Pellory
