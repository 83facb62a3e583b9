/*
 * Holds the count of one badge source and reports changes to its consumer. A change in something
 * observed calls the subclass's `UpdateBadgeCount`, which passes its result to `SetCount`, and
 * `NotifyParent` then tells the consumer to read the counts again. `BadgeController` starts the
 * observation first, adds up the counts itself, and only then calls `OnBadgeStart` to let
 * notifications through.
 */
#include "game/common/badges/abstract_badge_data_source.h"

#include "game/common/badges/badge_controller.h"
#include "game/common/timers/abstract_timer_tracker.h"
#include "game/common/timers/timer_observations.h"
#include "game/common/unfolding/unfolding_store.h"
#include "observation/prerequisites/prerequisite_service.h"
#include "runtime/fields.h"

namespace Pellory {

void AbstractBadgeDataSource::SetCount(int newCount) {
    if (newCount == count)
        return;
    count = newCount;
    NotifyParent();
}

void AbstractBadgeDataSource::StartObserving() {
    observing = true;
    if (!CanObserve())
        return;
    Observe();
    // Counts once right away, so that the badge needn't wait for the first change.
    UpdateBadgeCount();
}

void AbstractBadgeDataSource::StopObserving() {
    observing = false;
    observations.Clear();
    timerObservations.Clear();
    PrerequisiteService::RemoveObservation(RecountCallback());
}

void AbstractBadgeDataSource::SetBadgeConsumer(const Handle<IBadgeDataConsumer>& consumer) {
    controller = consumer;
    // The new consumer hasn't seen the current count yet.
    NotifyParent();
}

void AbstractBadgeDataSource::NotifyParent() const {
    if (started && controller)
        controller->OnDriverUpdate();
}

void AbstractBadgeDataSource::Describe(Fields<AbstractBadgeDataSource>& fields) {
    fields.Add("capCountAtOne", &AbstractBadgeDataSource::capCountAtOne)
        .Add("getBadgeController", &AbstractBadgeDataSource::getBadgeController);
}

void AbstractBadgeDataSource::OnCreate() {
    const Handle<BadgeController> controllerOnNode = getBadgeController ? GetComponent<BadgeController>() : nullptr;
    // If the node has no controller, a consumer that was set earlier is kept.
    if (controllerOnNode)
        controller = controllerOnNode;
}

void AbstractBadgeDataSource::WatchUnfolding(const std::string& key) {
    observations.ObserveKey(UnfoldingStore::Instance().userUnfoldings, key,
                            {this, [this](int, int) { UpdateBadgeCount(); }});
}

void AbstractBadgeDataSource::WatchTimers(const std::vector<Ref<AbstractTimerTracker>>& trackers) {
    // Timers have a set of their own, so replacing them leaves the other observations in place.
    timerObservations.Clear();
    const ObserverCallback<TimerState> recount{this, [this](TimerState) { UpdateBadgeCount(); }};
    for (const Ref<AbstractTimerTracker>& tracker : trackers) {
        if (tracker)
            TimerObservations::ObserveState(timerObservations, *tracker, recount);
    }
}

} // namespace Pellory
