#pragma once

#include "game/common/timers/abstract_server_timer_tracker.h"
#include "game/common/timers/abstract_timer_tracker_manager.h"
#include "game/events/model/competitions/competition_instance_extension.h"
#include "game/events/model/competitions/competition_store.h"

namespace Pellory {

/// Counts down one phase of a competition instance. The tracker's id is the instance id. Each subclass has a function
/// `IsCurrent`, which returns whether its timer is running for an instance.
class CompetitionPhaseTimerTracker : public TimerTrackerOf<CompetitionInstance, AbstractServerTimerTracker> {
public:
    int GetDuration() const override;
    int64_t FreeStateTime() const override { return model ? FinishTime() : NON_ZERO_NUMBER; }

protected:
    using TimerTrackerOf::TimerTrackerOf;

    /// Whether the tracker notifies its observers of ticks in this state. The tracker of the cooldown only does so
    /// during the cooldown. All others also do so before and after their phase, because screens show their timers then,
    /// too.
    bool ShouldNotifyTickObservers(TimerState timerState) const override;
};

class UpcomingCompetitionTimerTracker : public CompetitionPhaseTimerTracker {
public:
    static constexpr TimerType TYPE = TimerType::COMPETITION_UPCOMING;
    static bool IsCurrent(const CompetitionInstance& instance);

    UpcomingCompetitionTimerTracker(int64_t id, Ref<CompetitionInstance> instance)
        : CompetitionPhaseTimerTracker(id, TYPE, std::move(instance)) {}

    int64_t StartTime() const override { return model ? model->visibleStartDate : NON_ZERO_NUMBER; }
    int64_t FinishTime() const override { return model ? model->progressionStartDate : NON_ZERO_NUMBER; }
    bool IsIndefinite() const override { return model != nullptr; }
};

class CompetitionTimerTracker : public CompetitionPhaseTimerTracker {
public:
    static constexpr TimerType TYPE = TimerType::COMPETITION;
    static bool IsCurrent(const CompetitionInstance& instance);

    CompetitionTimerTracker(int64_t id, Ref<CompetitionInstance> instance)
        : CompetitionPhaseTimerTracker(id, TYPE, std::move(instance)) {}

    int64_t StartTime() const override { return model ? model->progressionStartDate : NON_ZERO_NUMBER; }
    int64_t FinishTime() const override { return model ? model->progressionEndDate.value_or(NEVER) : NEVER; }
    bool IsIndefinite() const override { return model && !model->progressionEndDate; }
};

class CompetitionCooldownTimerTracker : public CompetitionPhaseTimerTracker {
public:
    static constexpr TimerType TYPE = TimerType::COMPETITION_COOLDOWN;
    static bool IsCurrent(const CompetitionInstance& instance);

    CompetitionCooldownTimerTracker(int64_t id, Ref<CompetitionInstance> instance)
        : CompetitionPhaseTimerTracker(id, TYPE, std::move(instance)) {}

    int64_t StartTime() const override { return model ? model->progressionEndDate.value_or(NEVER) : NON_ZERO_NUMBER; }
    int64_t FinishTime() const override { return model ? model->cooldownEndDate.value_or(NEVER) : NEVER; }
    bool IsIndefinite() const override { return model && !model->cooldownEndDate; }
};

class CompetitionRewardTimerTracker : public CompetitionPhaseTimerTracker {
public:
    static constexpr TimerType TYPE = TimerType::COMPETITION_REWARD;
    static bool IsCurrent(const CompetitionInstance& instance);

    CompetitionRewardTimerTracker(int64_t id, Ref<CompetitionInstance> instance)
        : CompetitionPhaseTimerTracker(id, TYPE, std::move(instance)) {}

    int64_t StartTime() const override {
        return model ? model->rewardStartDate.value_or(NON_ZERO_NUMBER) : NON_ZERO_NUMBER;
    }
    int64_t FinishTime() const override { return model ? model->rewardEndDate.value_or(NEVER) : NEVER; }
    bool IsIndefinite() const override { return model && !model->rewardEndDate; }
};

/// Creates a tracker of one phase for every competition instance. While the instance isn't in that phase, each refresh
/// replaces the tracker with a new one.
template <class Tracker>
class CompetitionPhaseTimerTrackerManager : public TimerTrackerManagerOf<Tracker> {
public:
    CompetitionPhaseTimerTrackerManager() : TimerTrackerManagerOf<Tracker>({Tracker::TYPE}) {}

    void StartObserving() override { this->Watch(CompetitionStore::Instance().competitionInstances); }
    bool GetCurrentAvailableState(TimerType) const override { return false; }

    void RefreshTimers() override {
        const auto& instances = CompetitionStore::Instance().competitionInstances;
        this->UpdateTimerType(Tracker::TYPE, instances, &CompetitionInstance::instanceId, [&](int64_t id) {
            return instances.Contains(id) && Tracker::IsCurrent(*instances.At(id));
        });
    }
};

using UpcomingCompetitionTimerTrackerManager = CompetitionPhaseTimerTrackerManager<UpcomingCompetitionTimerTracker>;
using CompetitionTimerTrackerManager = CompetitionPhaseTimerTrackerManager<CompetitionTimerTracker>;
using CompetitionCooldownTimerTrackerManager = CompetitionPhaseTimerTrackerManager<CompetitionCooldownTimerTracker>;
using CompetitionRewardTimerTrackerManager = CompetitionPhaseTimerTrackerManager<CompetitionRewardTimerTracker>;

} // namespace Pellory
