#pragma once

#include "game/common/timers/abstract_timer_tracker_manager.h"
#include "game/realm/records/user_city.h"

namespace Pellory {

/// Base of the two countdowns of the player's city. Their id is the player's, and they run for ever without a city.
class CityTimerTracker : public TimerTrackerOf<UserCity> {
public:
    /// What is left, since the record does not say when it began.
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

/// The time during which no shield may be raised.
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
