#pragma once

#include "game/common/timers/abstract_timer_tracker_manager.h"
#include "game/events/records/duration_quest.h"

namespace Pellory {

/// Counts down one running errand. The tracker's id is the errand's instance id.
class DurationQuestActiveTimerTracker : public TimerTrackerOf<UserDurationQuest> {
public:
    DurationQuestActiveTimerTracker(int64_t id, TimerType timerType, Ref<UserDurationQuest> quest)
        : TimerTrackerOf(id, timerType, std::move(quest), {.hasFinishedState = true}) {}

    int GetDuration() const override { return model ? model->duration.value_or(0) : 0; }
    int64_t FinishTime() const override { return model ? model->completionDate.value_or(0) : 0; }
    bool IsStarted() const override { return model && model->startDate; }
};

/// Counts down until the server offers new errands, either to the player or to the crew. Ask for the tracker with the
/// id 0. It ends when an answer contains errands, so ask for a new tracker then.
class DurationQuestRefreshTimerTracker : public TimerTrackerOf<DurationQuestPacket> {
public:
    DurationQuestRefreshTimerTracker(int64_t id, TimerType timerType, Ref<DurationQuestPacket> packet)
        : TimerTrackerOf(id, timerType, std::move(packet)) {}

    int GetDuration() const override { return RefreshInfo() ? RefreshInfo()->duration : -1; }
    int64_t FinishTime() const override { return RefreshInfo() ? RefreshInfo()->nextRefresh.value_or(0) : 0; }

private:
    Ref<UserDurationQuestUpdate> RefreshInfo() const;
};

class DurationQuestTimerTrackerManager : public AbstractTimerTrackerManager {
public:
    DurationQuestTimerTrackerManager();

    void StartObserving() override;
    void RefreshTimers() override;

protected:
    Ref<AbstractTimerTracker> InstantiateTracker(const Ref<Object>& model, TimerType timerType, int64_t id) override;
};

/// Identifies the timer of one errand.
struct QuestTimerKey {
    int64_t id = 0;
    QuestType questType{};
    TimerType timerType{};

    bool operator==(const QuestTimerKey&) const = default;
    int32_t GetHashCode() const { return static_cast<int32_t>(id); }
};

/// Observes the timers of running errands. Each timer is observed only once, however often the errands are received.
/// The observation ends when the timer has finished or its tracker has ended.
class DurationQuestTimerObservers : public Object {
public:
    using StateCallback = ObserverCallback<TimerState, QuestTimerKey>;

    /// Observes the timer of every running errand in the list. `callback` is called immediately for each timer that
    /// wasn't observed before, and then whenever the timer's state changes.
    void ObserveOngoingDurationQuestTimerState(const DurationQuestList& quests, const StateCallback& callback);
    void RemoveOngoingDurationQuestTimerStateObserver(QuestTimerKey key);
    void CleanupDurationQuestTimerObservers();

private:
    void Watch(AbstractTimerTracker& tracker, const QuestTimerKey& key, const StateCallback& callback);

    Dictionary<QuestTimerKey, Callback<>> removalCallbacks;
};

} // namespace Pellory
