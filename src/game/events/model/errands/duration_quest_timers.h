#pragma once

#include "game/common/timers/abstract_timer_tracker_manager.h"
#include "game/events/records/duration_quest.h"

namespace Pellory {

/// The running time of one errand.
class DurationQuestActiveTimerTracker : public TimerTrackerOf<UserDurationQuest> {
public:
    DurationQuestActiveTimerTracker(int64_t id, TimerType timerType, Ref<UserDurationQuest> quest)
        : TimerTrackerOf(id, timerType, std::move(quest), {.hasFinishedState = true}) {}

    int GetDuration() const override { return model ? model->duration.value_or(0) : 0; }
    int64_t FinishTime() const override { return model ? model->completionDate.value_or(0) : 0; }
    bool IsStarted() const override { return model && model->startDate; }
};

/// The time until a pool's offer is replaced. Ask for it under id 0, and again after each packet, which cleans it.
class DurationQuestRefreshTimerTracker : public TimerTrackerOf<DurationQuestPacket> {
public:
    DurationQuestRefreshTimerTracker(int64_t id, TimerType timerType, Ref<DurationQuestPacket> packet)
        : TimerTrackerOf(id, timerType, std::move(packet)) {}

    int GetDuration() const override { return PoolUpdate() ? PoolUpdate()->duration : -1; }
    int64_t FinishTime() const override { return PoolUpdate() ? PoolUpdate()->nextRefresh.value_or(0) : 0; }

private:
    Ref<UserDurationQuestUpdate> PoolUpdate() const;
};

class DurationQuestTimerTrackerManager : public AbstractTimerTrackerManager {
public:
    DurationQuestTimerTrackerManager();

    void StartObserving() override;
    void RefreshTimers() override;

protected:
    Ref<AbstractTimerTracker> InstantiateTracker(const Ref<Object>& model, TimerType timerType, int64_t id) override;
};

/// Names the timer of one errand.
struct QuestTimerKey {
    int64_t id = 0;
    QuestType questType{};
    TimerType timerType{};

    bool operator==(const QuestTimerKey&) const = default;
    int32_t GetHashCode() const { return static_cast<int32_t>(id); }
};

/// Watches each running errand once, however often the packet changes, until its timer has finished or is cleaned.
class DurationQuestTimerObservers : public Object {
public:
    using StateCallback = ObserverCallback<TimerState, QuestTimerKey>;

    /// The callback hears at once of each timer that was not being watched.
    void ObserveOngoingDurationQuestTimerState(const DurationQuestList& quests, const StateCallback& callback);
    void RemoveOngoingDurationQuestTimerStateObserver(QuestTimerKey key);
    void CleanupDurationQuestTimerObservers();

private:
    void Watch(AbstractTimerTracker& tracker, const QuestTimerKey& key, const StateCallback& callback);

    Dictionary<QuestTimerKey, Callback<>> removals;
};

} // namespace Pellory
