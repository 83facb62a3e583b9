#pragma once

#include "game/common/timers/abstract_timer_tracker_manager.h"
#include "game/research/model/requirement_expiry_timer_tracker.h"
#include "game/research/model/research_timer_tracker.h"

namespace Pellory {

class ResearchTimerTrackerManager : public TimerTrackerManagerOf<ResearchTimerTracker> {
public:
    ResearchTimerTrackerManager() : TimerTrackerManagerOf({TimerType::RESEARCH}) {}

    void StartObserving() override;
    void RefreshTimers() override;
    /// Returns true only while no research is running. The number of slots for research doesn't matter.
    bool GetCurrentAvailableState(TimerType) const override;
    std::optional<TimerModelAssetInfo> GetTimerModelAssetInfo(TimerType timerType, int64_t id) override;
};

/// Each requirement level that the player holds has a tracker, even if the level never expires.
class RequirementExpiryTimerTrackerManager : public TimerTrackerManagerOf<RequirementExpiryTimerTracker> {
public:
    RequirementExpiryTimerTrackerManager() : TimerTrackerManagerOf({TimerType::REQUIREMENT_EXPIRY}) {}

    void StartObserving() override;
    void RefreshTimers() override;
    std::optional<TimerModelAssetInfo> GetTimerModelAssetInfo(TimerType timerType, int64_t id) override;
};

} // namespace Pellory
