#pragma once

#include "game/common/timers/abstract_server_timer_tracker.h"
#include "game/common/timers/abstract_timer_tracker_manager.h"
#include "game/story/records/story_quest.h"
#include "game/story/records/story_quest_state.h"

namespace Pellory {

/// The base of all quest timers. Such a timer runs between two dates, and each of them may be missing.
template <class Record>
class StoryTimerTracker : public TimerTrackerOf<Record, AbstractServerTimerTracker> {
    using Base = TimerTrackerOf<Record, AbstractServerTimerTracker>;

public:
    int64_t StartTime() const final {
        return (this->model ? StartDate() : std::nullopt).value_or(Base::NON_ZERO_NUMBER);
    }
    int64_t FinishTime() const final { return (this->model ? EndDate() : std::nullopt).value_or(Base::NEVER); }
    int64_t FreeStateTime() const final { return this->model ? FinishTime() : Base::NON_ZERO_NUMBER; }
    bool IsIndefinite() const override { return this->model && !EndDate(); }

    int GetDuration() const override {
        return this->model ? Base::SecondsBetween(StartTime(), FinishTime()) : Base::NON_ZERO_NUMBER;
    }

protected:
    using Base::Base;

    /// Returns the date at which the timer starts. This and the next function are called only if `model` isn't null.
    virtual std::optional<int64_t> StartDate() const = 0;
    virtual std::optional<int64_t> EndDate() const = 0;

    bool ShouldNotifyTickObservers(TimerState timerState) const override {
        return this->State() == TimerState::STATE_UNSTARTED || this->State() == TimerState::STATE_FINISHED ||
               Base::ShouldNotifyTickObservers(timerState);
    }
};

/// Counts down to the deadline of a quest instance or a stage instance.
template <class Run, TimerType type>
class StoryRunTimerTracker : public StoryTimerTracker<Run> {
public:
    StoryRunTimerTracker(int64_t id, Ref<Run> run) : StoryTimerTracker<Run>(id, type, run) {}

private:
    std::optional<int64_t> StartDate() const override { return this->model->startDate; }
    std::optional<int64_t> EndDate() const override { return this->model->maximumEndDate; }
};

using StoryQuestInstanceTimerTracker = StoryRunTimerTracker<StoryQuestInstance, TimerType::STORY_QUEST_INSTANCE>;
using StoryQuestStageInstanceTimerTracker =
    StoryRunTimerTracker<StoryQuestStageInstance, TimerType::STORY_QUEST_STAGE_INSTANCE>;

/// Counts down to the end of a quest's current cycle.
class StoryQuestTimerTracker : public StoryTimerTracker<StoryQuest> {
public:
    StoryQuestTimerTracker(int64_t id, Ref<StoryQuest> quest) : StoryTimerTracker(id, TimerType::STORY_QUEST, quest) {}

private:
    std::optional<int64_t> StartDate() const override;
    std::optional<int64_t> EndDate() const override;
    /// Updates the timer's dates at each tick, because the server doesn't send the quest again when its next cycle
    /// begins.
    void OnTimerTick() override;
};

/// Counts down a quest's cooldown. While the quest isn't in cooldown, the timer is unstarted.
class StoryQuestCooldownTimerTracker : public StoryTimerTracker<StoryQuest> {
public:
    StoryQuestCooldownTimerTracker(int64_t id, Ref<StoryQuest> quest)
        : StoryTimerTracker(id, TimerType::STORY_QUEST_COOLDOWN, quest) {}

    bool IsStarted() const override;
    bool IsIndefinite() const override { return false; }
    int GetDuration() const override { return IsStarted() ? StoryTimerTracker::GetDuration() : NON_ZERO_NUMBER; }

private:
    std::optional<int64_t> StartDate() const override;
    std::optional<int64_t> EndDate() const override;
    bool ShouldNotifyTickObservers(TimerState timerState) const override;
};

/// The base of the managers that create the quest timers.
template <class Tracker, TimerType type>
class StoryTimerTrackerManager : public TimerTrackerManagerOf<Tracker> {
public:
    StoryTimerTrackerManager() : TimerTrackerManagerOf<Tracker>({type}) {}

    bool GetCurrentAvailableState(TimerType) const final { return false; }
};

/// Manages the timers that count down to the end of each quest's current cycle. A quest with a cooldown can be played
/// again in its next cycle. Also notifies the observers of `storyQuestInstances` when a quest has become available or
/// unavailable.
class StoryQuestTimerTrackerManager : public StoryTimerTrackerManager<StoryQuestTimerTracker, TimerType::STORY_QUEST> {
public:
    void StartObserving() override;
    void RefreshTimers() override;

private:
    void CheckAvailability();

    std::vector<int> availableQuestIds;
};

class StoryQuestInstanceTimerTrackerManager
    : public StoryTimerTrackerManager<StoryQuestInstanceTimerTracker, TimerType::STORY_QUEST_INSTANCE> {
public:
    void StartObserving() override;
    void RefreshTimers() override;
};

class StoryQuestStageInstanceTimerTrackerManager
    : public StoryTimerTrackerManager<StoryQuestStageInstanceTimerTracker, TimerType::STORY_QUEST_STAGE_INSTANCE> {
public:
    void StartObserving() override;
    void RefreshTimers() override;
};

class StoryQuestCooldownTimerTrackerManager
    : public StoryTimerTrackerManager<StoryQuestCooldownTimerTracker, TimerType::STORY_QUEST_COOLDOWN> {
public:
    void StartObserving() override;
    void RefreshTimers() override;
};

} // namespace Pellory
