#pragma once

#include "game/common/timers/abstract_server_timer_tracker.h"
#include "game/common/timers/abstract_timer_tracker_manager.h"
#include "game/story/records/story_quest.h"
#include "game/story/records/story_quest_state.h"

namespace Pellory {

/// Base of the quest countdowns, which run between two dates that may each be missing.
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

    /// These two are asked only while there is a model.
    virtual std::optional<int64_t> StartDate() const = 0;
    virtual std::optional<int64_t> EndDate() const = 0;

    bool ShouldNotifyTickObservers(TimerState timerState) const override {
        return this->State() == TimerState::STATE_UNSTARTED || this->State() == TimerState::STATE_FINISHED ||
               Base::ShouldNotifyTickObservers(timerState);
    }
};

/// Counts down to the deadline of a run of a quest or of a stage.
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

/// Counts down a quest's current cycle.
class StoryQuestTimerTracker : public StoryTimerTracker<StoryQuest> {
public:
    StoryQuestTimerTracker(int64_t id, Ref<StoryQuest> quest) : StoryTimerTracker(id, TimerType::STORY_QUEST, quest) {}

private:
    std::optional<int64_t> StartDate() const override;
    std::optional<int64_t> EndDate() const override;
    /// Nobody sends the quest anew when its next cycle begins.
    void OnTimerTick() override;
};

/// Runs while a quest is in cooldown, and is unstarted otherwise.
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

/// No quest timer is one that the player could set going from the timer menu.
template <class Tracker, TimerType type>
class StoryTimerTrackerManager : public TimerTrackerManagerOf<Tracker> {
public:
    StoryTimerTrackerManager() : TimerTrackerManagerOf<Tracker>({type}) {}

    bool GetCurrentAvailableState(TimerType) const final { return false; }
};

/// Also tells those who observe the quests' runs when the clock brings a quest, or takes it away.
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
