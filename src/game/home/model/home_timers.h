#pragma once

#include "game/common/timers/abstract_timer_tracker_manager.h"
#include "game/common/timers/helpable_timer_tracker.h"
#include "game/home/records/construction.h"

namespace Pellory {

/// Counts down one construction. The tracker's id is the land id.
class ConstructionTimerTracker : public HelpableTimerTracker<Construction> {
public:
    ConstructionTimerTracker(int64_t landId, Ref<Construction> construction)
        : HelpableTimerTracker(landId, TimerType::CONSTRUCTION, std::move(construction)) {}

    bool CanUseSpeedupTokens() const override { return true; }
    std::optional<int> GetScopeId() const override;
    std::optional<int> GetFireResultId() const override;
    std::optional<int> GetFireResultValue() const override;
};

/// Counts down the exploration of one land. The tracker's id is the land id.
class ExplorationTimerTracker : public HelpableTimerTracker<Exploration> {
public:
    ExplorationTimerTracker(int64_t landId, Ref<Exploration> exploration)
        : HelpableTimerTracker(landId, TimerType::EXPLORATION, std::move(exploration)) {}

    std::optional<int> GetFireResultId() const override;
};

class ConstructionTimerTrackerManager : public AbstractTimerTrackerManager {
public:
    ConstructionTimerTrackerManager() : AbstractTimerTrackerManager({TimerType::CONSTRUCTION}) {}

    /// Returns the trackers of all running constructions. Empty if there is no `TimerTrackingController`.
    static std::vector<Ref<AbstractTimerTracker>> RunningTrackers();

    void StartObserving() override;
    void RefreshTimers() override;
    std::optional<TimerModelAssetInfo> GetTimerModelAssetInfo(TimerType timerType, int64_t landId) override;

private:
    Ref<AbstractTimerTracker> InstantiateTracker(const Ref<Object>&, TimerType, int64_t landId) override;
};

class ExplorationTimerTrackerManager : public AbstractTimerTrackerManager {
public:
    ExplorationTimerTrackerManager() : AbstractTimerTrackerManager({TimerType::EXPLORATION}) {}

    void StartObserving() override;
    void RefreshTimers() override;

private:
    Ref<AbstractTimerTracker> InstantiateTracker(const Ref<Object>&, TimerType, int64_t landId) override;
};

} // namespace Pellory
