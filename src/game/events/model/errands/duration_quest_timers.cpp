/*
 * Provides the countdowns for errands and for their next refresh, and lets others observe those of
 * running errands. The manager creates trackers from the store's current contents and updates them
 * by errand id. `DurationQuestTimerObservers` looks up the tracker of each running errand and
 * stores, under the errand's key, a callback that ends the observation. This entry prevents a
 * second observation of the same timer. It is removed when the timer finishes, its tracker is
 * discarded or the owner cleans up.
 */
#include "game/events/model/errands/duration_quest_timers.h"

#include "game/events/model/errands/duration_quest_store.h"
#include "game/events/model/errands/user_duration_quest_extension.h"

namespace Pellory {
namespace {

constexpr TimerType cityActive = TimerType::QUESTING_CITY_DURATION_QUEST_ACTIVE;
constexpr TimerType clanActive = TimerType::QUESTING_CLAN_DURATION_QUEST_ACTIVE;
constexpr TimerType cityRefresh = TimerType::QUESTING_CITY_DURATION_QUEST_REFRESH;
constexpr TimerType clanRefresh = TimerType::QUESTING_CLAN_DURATION_QUEST_REFRESH;

const DurationQuestMap& QuestsOf(TimerType timerType) {
    const DurationQuestStore& store = DurationQuestStore::Instance();
    return timerType == cityActive || timerType == cityRefresh ? store.cityQuestMap : store.clanQuestMap;
}

} // namespace

Ref<UserDurationQuestUpdate> DurationQuestRefreshTimerTracker::RefreshInfo() const {
    if (!model)
        return nullptr;
    return GetTimerType() == cityRefresh ? model->cityQuestUpdate : model->clanQuestUpdate;
}

DurationQuestTimerTrackerManager::DurationQuestTimerTrackerManager()
    : AbstractTimerTrackerManager({cityActive, cityRefresh, clanActive, clanRefresh}) {}

void DurationQuestTimerTrackerManager::StartObserving() {
    Watch(DurationQuestStore::Instance().durationQuestPacket);
}

void DurationQuestTimerTrackerManager::RefreshTimers() {
    // For the refreshes, this removes the outdated trackers with the id 0, because no errand has this id.
    for (const TimerType timerType : {cityActive, clanActive, cityRefresh, clanRefresh})
        UpdateTimerType(timerType, QuestsOf(timerType), &UserDurationQuest::id);
}

Ref<AbstractTimerTracker> DurationQuestTimerTrackerManager::InstantiateTracker(const Ref<Object>&, TimerType timerType,
                                                                               int64_t id) {
    // If the store has no errand with this id, the tracker gets a null model and reports 0 as its
    // duration and finish time.
    if (timerType == cityActive || timerType == clanActive)
        return New<DurationQuestActiveTimerTracker>(id, timerType, QuestsOf(timerType).Get(id));
    // The tracker holds on to the packet that is current now, so it doesn't show the values of a
    // later one.
    return New<DurationQuestRefreshTimerTracker>(id, timerType,
                                                 DurationQuestStore::Instance().durationQuestPacket.Val());
}

void DurationQuestTimerObservers::ObserveOngoingDurationQuestTimerState(const DurationQuestList& quests,
                                                                        const StateCallback& callback) {
    if (!quests)
        return;
    // A completed errand also counts as ongoing until the player has collected it.
    for (const Ref<UserDurationQuest>& quest : *quests) {
        if (!quest || !UserDurationQuestExtension::IsOngoing(*quest) || UserDurationQuestExtension::IsCompleted(*quest))
            continue;
        if (const Ref<AbstractTimerTracker> tracker = UserDurationQuestExtension::GetTimerTracker(*quest)) {
            // `questType` keeps one of the player's own errands apart from a crew errand with the
            // same id.
            const QuestTimerKey key{tracker->Id(), quest->questType, tracker->GetTimerType()};
            Watch(*tracker, key, callback);
        }
    }
}

void DurationQuestTimerObservers::RemoveOngoingDurationQuestTimerStateObserver(QuestTimerKey key) {
    // Takes the entry out before running the callback, so another call for the same key finds
    // nothing and has no effect.
    if (const std::optional<Callback<>> removalCallback = removalCallbacks.Take(key))
        (*removalCallback)();
}

void DurationQuestTimerObservers::CleanupDurationQuestTimerObservers() {
    for (const QuestTimerKey& key : removalCallbacks.Keys())
        RemoveOngoingDurationQuestTimerStateObserver(key);
}

void DurationQuestTimerObservers::Watch(AbstractTimerTracker& tracker, const QuestTimerKey& key,
                                        const StateCallback& callback) {
    // `key` and `callback` are captured by copy, because the observer is still called after this
    // method has returned.
    const auto onState = [this, key, callback](TimerState state) {
        callback(state, key);
        const bool isTrackerDiscarded = state == TimerState::STATE_CLEANED;
        // Comes after the callback, so that the callback still receives the last state. Nothing in
        // the observer should follow the removal, because it can destroy the captures.
        if (state == TimerState::STATE_FINISHED || isTrackerDiscarded)
            RemoveOngoingDurationQuestTimerStateObserver(key);
    };
    const ObserverCallback<TimerState> observer{this, onState};
    // Does nothing if the tracker no longer exists.
    const Callback<> removalCallback{/*owner=*/&tracker,
                                     [&tracker, observer] { tracker.RemoveStateObservation(observer); }};
    // Stores `removalCallback` first, because the observer runs immediately and may then remove itself.
    const bool isNewlyWatched = removalCallbacks.TryAdd(key, removalCallback);
    // When a later packet contains an errand that is already watched, its key is taken and the
    // callback isn't registered again.
    if (isNewlyWatched)
        tracker.ObserveState(observer, /*immediate=*/true);
}

} // namespace Pellory
