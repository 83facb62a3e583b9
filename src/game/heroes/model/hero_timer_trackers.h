#pragma once

#include "game/common/timers/abstract_timer_tracker_manager.h"
#include "game/common/timers/helpable_timer_tracker.h"
#include "game/heroes/records/hero_timer.h"

namespace Pellory {

/// Counts down the time until a hero is healed. The tracker's id is the hero type.
class HeroHealingTimerTracker : public HelpableTimerTracker<HeroHealingTimer> {
public:
    HeroHealingTimerTracker(int64_t id, Ref<HeroHealingTimer> timer)
        : HelpableTimerTracker(id, TimerType::HERO_HEALING, timer) {}

    bool CanBeHelped() const override { return false; }
    bool CanBeSpedUpWithVideo() const override { return false; }
};

/// Counts down the time until a hero has gained a tier. The tracker's id is the hero type.
class HeroTierTimerTracker : public HelpableTimerTracker<HeroTierTimer> {
public:
    HeroTierTimerTracker(int64_t id, Ref<HeroTierTimer> timer)
        : HelpableTimerTracker(id, TimerType::HERO_TIER, timer) {}

    std::optional<int> GetScopeType() const override { return 1; }
    std::optional<int> GetFireResultId() const override {
        return model ? std::optional(model->heroType) : std::nullopt;
    }
    std::optional<int> GetFireResultValue() const override {
        return model ? std::optional(model->expectedValue) : std::nullopt;
    }
};

class HeroHealingTimerTrackerManager : public TimerTrackerManagerOf<HeroHealingTimerTracker> {
public:
    HeroHealingTimerTrackerManager() : TimerTrackerManagerOf({TimerType::HERO_HEALING}) {}

    void StartObserving() override;
    void RefreshTimers() override;
    /// True while a healing slot is free.
    bool GetCurrentAvailableState(TimerType) const override;
    /// Returns the hero's name and pictures. Returns nothing if the hero is not being healed.
    std::optional<TimerModelAssetInfo> GetTimerModelAssetInfo(TimerType timerType, int64_t id) override;
};

class HeroTierTimerTrackerManager : public TimerTrackerManagerOf<HeroTierTimerTracker> {
public:
    HeroTierTimerTrackerManager() : TimerTrackerManagerOf({TimerType::HERO_TIER}) {}

    void StartObserving() override;
    void RefreshTimers() override;
};

} // namespace Pellory
