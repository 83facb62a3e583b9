/*
 * Queues marches and activities and requests them from the server in batches. `Add` queues an
 * object, `Poll` moves the front of the queue into a batch, and the answer leads to a comparison
 * of each record with the store. Unchanged objects are queued again, and changed or vanished ones
 * are dropped. A failed call queues its whole batch again and leaves the back-off as it is.
 */
#include "game/boot/polls/realm_object_batch_poll.h"

#include "game/boot/polls/poll_callbacks.h"
#include "game/boot/polls/realm_completion_polls.h"
#include "game/realm/model/calls/nonessential_api.h"
#include "game/realm/records/activity.h"
#include "game/realm/records/march.h"

namespace Pellory {
namespace {

bool IsPhaseOver(const March& march) {
    return RealmCompletionPolls::IsMarchPolled(march);
}

bool IsPhaseOver(const Activity& activity) {
    return RealmCompletionPolls::IsActivityPolled(activity);
}

void RequestObjects(const std::vector<Ref<March>>& marches, Completion<> onAnswer, Completion<> onFailure) {
    NonessentialAPI::GetUserMarches(marches, OnAnswer(onAnswer),
                                    CreatePollFailureCallback("Error polling marches: {0}", onFailure), /*retry=*/true);
}

void RequestObjects(const std::vector<Ref<Activity>>& activities, Completion<> onAnswer, Completion<> onFailure) {
    NonessentialAPI::GetUserActivities(activities, OnAnswer(onAnswer),
                                       CreatePollFailureCallback("Error polling activities: {0}", onFailure),
                                       /*retry=*/true);
}

} // namespace

template <class T>
void RealmObjectBatchPoll<T>::Add(const Ref<T>& realmObject) {
    const bool isNew = realmObjectKeysToPoll.Add(realmObject->Key());
    if (!isNew)
        return;
    // Own objects added later come first: after own A, own B and foreign C, the queue is B, A, C.
    if (realmObject->OwnedByMe())
        priorityQueue.push_front(realmObject);
    else
        priorityQueue.push_back(realmObject);
}

template <class T>
void RealmObjectBatchPoll<T>::Poll() {
    if (timeSinceLastPoll.Elapsed().TotalSeconds() < BatchPollPeriod())
        return;
    // This restarts even if the queue is empty, so an object added right afterwards waits a full
    // period.
    timeSinceLastPoll.Restart();

    Batch batch;
    while (!priorityQueue.empty() && std::ssize(batch) < maxObjectsPerBatchPoll) {
        batch.push_back(priorityQueue.front());
        priorityQueue.pop_front();
        // From here on, the object can be queued again while its request is running. If it is
        // still queued when the answer comes, `Add` ignores the older record.
        realmObjectKeysToPoll.Remove(batch.back()->Key());
    }
    if (!batch.empty())
        BatchPoll(batch);
}

template <class T>
void RealmObjectBatchPoll<T>::BatchPoll(const Batch& batch) {
    const auto putBack = [this, batch] {
        for (const Ref<T>& realmObject : batch)
            Add(realmObject);
    };
    RequestObjects(batch, {this, [this, batch] { OnBatchAnswered(batch); }}, {this, putBack});
}

template <class T>
void RealmObjectBatchPoll<T>::OnBatchAnswered(const Batch& batch) {
    bool isAnyPhaseOver = false;
    for (const Ref<T>& realmObject : batch) {
        // An object is polled until its phase is over, such as a march's way to its target.
        if (IsPhaseOver(*realmObject))
            isAnyPhaseOver = true;
        else
            Add(realmObject);
    }
    if (isAnyPhaseOver)
        ResetBackoff();
    else
        ApplyBackoff();
}

template <class T>
void RealmObjectBatchPoll<T>::ApplyBackoff() {
    // Reads the value before advancing, so the first batch without a change gets the initial
    // back-off.
    currentBackoff = batchPollBackoff.Current();
    batchPollBackoff.MoveNext();
}

template <class T>
void RealmObjectBatchPoll<T>::ResetBackoff() {
    currentBackoff = 0;
    batchPollBackoff.Reset();
}

// The templates are defined in this file, so other files can link only to these two
// instantiations.
template class RealmObjectBatchPoll<March>;
template class RealmObjectBatchPoll<Activity>;

} // namespace Pellory
