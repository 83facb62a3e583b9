#pragma once

#include "game/common/timers/abstract_timer_tracker_manager.h"
#include "game/realm/records/user_city.h"

namespace Pellory {

/// Base of two trackers: one counts down to the end of the home's shield, and the other to the time from which the
/// player can raise a shield again. Their id is the player's id.
class CityTimerTracker : public TimerTrackerOf<UserCity> {
public:
    /// Returns the remaining time in seconds. The whole duration is unknown, because the record doesn't say when the
    /// countdown began.
    int GetDuration() const override;
    bool IsStarted() const override { return true; }

protected:
    CityTimerTracker(int64_t id, TimerType timerType, Ref<UserCity> city)
        : TimerTrackerOf(id, timerType, std::move(city), {.hasFinishedState = true}) {}
};

class ShieldExpiryTimerTracker : public CityTimerTracker {
public:
    ShieldExpiryTimerTracker(int64_t id, Ref<UserCity> city)
        : CityTimerTracker(id, TimerType::SHIELD_EXPIRY, std::move(city)) {}

    int64_t FinishTime() const override { return model ? model->shieldExpiryTime : 0; }
};

/// Counts down the time during which the player can't raise a shield.
class ShieldPreventionTimerTracker : public CityTimerTracker {
public:
    ShieldPreventionTimerTracker(int64_t id, Ref<UserCity> city)
        : CityTimerTracker(id, TimerType::SHIELD_PREVENTION_EXPIRY, std::move(city)) {}

    int64_t FinishTime() const override {
        if (!model)
            return 0;
        return model->IsShieldPreventionIndefinite() ? NEVER : model->ShieldPreventionExpiryTime();
    }
};

class ShieldExpiryTimerTrackerManager : public TimerTrackerManagerOf<ShieldExpiryTimerTracker> {
public:
    ShieldExpiryTimerTrackerManager() : TimerTrackerManagerOf({TimerType::SHIELD_EXPIRY}) {}

    void StartObserving() override;
    void RefreshTimers() override;
    bool GetCurrentAvailableState(TimerType) const override;
};

class ShieldPreventionTimerTrackerManager : public TimerTrackerManagerOf<ShieldPreventionTimerTracker> {
public:
    ShieldPreventionTimerTrackerManager() : TimerTrackerManagerOf({TimerType::SHIELD_PREVENTION_EXPIRY}) {}

    void StartObserving() override;
    void RefreshTimers() override;
    bool GetCurrentAvailableState(TimerType) const override;
};

} // namespace Pellory
