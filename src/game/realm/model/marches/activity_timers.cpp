/*
 * Turns the realm store's activities into timer trackers, with the timer type chosen by activity
 * type. After `StartObserving`, each change arrives as a diff of previous values, and the current
 * ones are read from the store. While the store is paused, the trackers of other players'
 * activities are out of the manager. When it resumes, all stored activities are tracked again.
 */
#include "game/realm/model/marches/activity_timers.h"

#include "game/core/stores/time_sync_store.h"
#include "game/realm/model/realm_store.h"
#include "runtime/numeric.h"

namespace Pellory {

bool ActivityTimerTracker::IsStarted() const {
    // Checks only whether the times are set, and not whether they have passed. The client's estimate of the server's
    // time can be a little late, and then the start of a running activity still seems to be in the future.
    return model && (model->scheduledTime || model->startTime);
}

// Before the start, this is the time left until then, so it shrinks from call to call. Afterwards
// it is the fixed length from start to end. `NON_ZERO_NUMBER` stands in when the model or one of
// the two times is missing.
int ActivityTimerTracker::GetDuration() const {
    if (model && model->IsScheduled())
        return SaturatingCast<int>(TimeSyncStore::Instance().TimeRemained(*model->scheduledTime).TotalSeconds());
    return model && model->startTime && model->endTime ? SecondsBetween(*model->startTime, *model->endTime)
                                                       : NON_ZERO_NUMBER;
}

int64_t ActivityTimerTracker::FinishTime() const {
    if (!model)
        return 0;
    // An activity scheduled for 500 finishes its first countdown at 500. Once it has started and
    // has an end time of 800, the result is 800. Without a start time, the end time is ignored and
    // the result is 0.
    if (model->IsScheduled() && !model->IsStarted())
        return *model->scheduledTime;
    return model->startTime ? model->endTime.value_or(0) : 0;
}

// Activities of a type that isn't listed here get no tracker. Each timer type may appear only
// once, because `OtherPlayersTrackers` infers the activity type from it.
const Dictionary<ActivityType, TimerType> ActivityTimerTrackerManager::activityTypeToTimerType{
    {ActivityType::COMBAT, TimerType::REALM_ACTIVITY_COMBAT},
    {ActivityType::RESOURCE_GATHERING, TimerType::REALM_ACTIVITY_RESOURCE_GATHERING},
    {ActivityType::OFFENSIVE_REINFORCE, TimerType::REALM_ACTIVITY_OFFENSIVE_REINFORCE},
    {ActivityType::DEFENSIVE_REINFORCE, TimerType::REALM_ACTIVITY_DEFENSIVE_REINFORCE},
    {ActivityType::WONDER_CAPTURING, TimerType::REALM_ACTIVITY_WONDER_CAPTURING},
    {ActivityType::OFFENSIVE_REINFORCE_WONDER, TimerType::REALM_ACTIVITY_OFFENSIVE_REINFORCE_WONDER},
    {ActivityType::REWARD_DUMPING, TimerType::REALM_ACTIVITY_REWARD_DUMPING}};

void ActivityTimerTrackerManager::StartObserving() {
    observations.ObserveDiff(RealmStore::Instance().activities,
                             {this, &ActivityTimerTrackerManager::RefreshTimersDiff});
    ObservePauses();
}

// Passes the whole store as the diff. Every key is then still present, so nothing is removed and
// each activity's tracker is created or updated.
void ActivityTimerTrackerManager::RefreshTimers() {
    RefreshTimersDiff(RealmStore::Instance().activities);
}

Ref<AbstractTimerTracker> ActivityTimerTrackerManager::InstantiateTracker(const Ref<Object>& model, TimerType timerType,
                                                                          int64_t id) {
    return New<ActivityTimerTracker>(id, timerType, model.As<Activity>());
}

void ActivityTimerTrackerManager::OnRealmStorePaused() {
    const TransactionScope transaction(managerTrx);
    // Only takes the trackers out of the manager, without ending them, because a screen may still show them.
    for (const Ref<AbstractTimerTracker>& tracker : OtherPlayersTrackers())
        Trackers(tracker->GetTimerType()).Remove(tracker->Id());
}

void ActivityTimerTrackerManager::OnRealmStoreResumed() {
    const TransactionScope transaction(managerTrx);
    // Trackers may have been added during the pause, or their activities may have left
    // `userActivities` since. They are ended before the loop below tracks what the store holds
    // now.
    for (const Ref<AbstractTimerTracker>& tracker : OtherPlayersTrackers())
        RemoveTracker(tracker->GetTimerType(), tracker->Id());
    for (const Ref<Activity>& activity : RealmStore::Instance().activities.Values())
        UpdateOrCreateTracker(activity);
}

void ActivityTimerTrackerManager::RefreshTimersDiff(const Dictionary<RealmKey, Ref<Activity>>& diff) {
    const RealmStore& store = RealmStore::Instance();
    const TransactionScope transaction(managerTrx);
    for (const auto& [key, previous] : diff) {
        // A null previous value has no tracker to remove. For a removed activity, only the
        // previous value can still tell the type.
        const bool wasRemoved = previous && !store.activities.Contains(key);
        if (!wasRemoved)
            continue;
        if (const TimerType* timerType = activityTypeToTimerType.Find(previous->GetActivityType()))
            RemoveTracker(*timerType, key.objectId);
    }
    MarkTimerTypesAsAvailable();
    for (const auto& [key, previous] : diff) {
        if (const Ref<Activity> current = store.activities.Get(key))
            UpdateOrCreateTracker(current);
    }
}

void ActivityTimerTrackerManager::UpdateOrCreateTracker(const Ref<Activity>& activity) {
    if (const TimerType* timerType = activityTypeToTimerType.Find(activity->GetActivityType()))
        Track(*timerType, activity);
}

// Collects the trackers in a separate vector, so that callers can remove them from the manager
// while they loop over the result.
std::vector<Ref<AbstractTimerTracker>> ActivityTimerTrackerManager::OtherPlayersTrackers() const {
    std::vector<Ref<AbstractTimerTracker>> trackers;
    for (const auto& [activityType, timerType] : activityTypeToTimerType) {
        for (const auto& [id, tracker] : Trackers(timerType)) {
            if (!RealmStore::Instance().userActivities.Contains({activityType, id}))
                trackers.push_back(tracker);
        }
    }
    return trackers;
}

} // namespace Pellory
