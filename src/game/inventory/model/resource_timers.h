/*
 * Declares the trackers that count down until energy or a produced resource is full, and a manager
 * for each of the two timer types. A tracker holds one record and derives its times from it, while
 * its manager follows the matching dictionary in `ResourceStore`.
 */
#pragma once

#include "game/common/timers/abstract_timer_tracker_manager.h"
#include "game/inventory/records/energy.h"
#include "game/inventory/records/resource.h"

namespace Pellory {

/// Counts down until one kind of energy is full.
class EnergyTimerTracker : public TimerTrackerOf<UserEnergy> {
public:
    EnergyTimerTracker(int64_t id, Ref<UserEnergy> energy)
        : TimerTrackerOf(id, TimerType::ENERGY, energy, {.hasFinishedState = true}) {}

    bool IsStarted() const override { return true; }
    int GetTimeRemaining() const override;
    // The duration is the time left at the moment of the call, so it shrinks together with
    // `GetTimeRemaining`. `ProducedResourceTimerTracker` instead measures from the start of the
    // production.
    int GetDuration() const override { return GetTimeRemaining(); }
    int64_t FinishTime() const override;
};

/// Counts down until the production of one resource stops at its cap.
class ProducedResourceTimerTracker : public TimerTrackerOf<UserResource> {
public:
    ProducedResourceTimerTracker(int64_t id, Ref<UserResource> resource)
        : TimerTrackerOf(id, TimerType::RESOURCE, resource, {.hasFinishedState = true}) {}

    // There is no waiting phase before the countdown, so the timer counts as started even if the
    // resource is already full.
    bool IsStarted() const override { return true; }
    int GetTimeRemaining() const override;
    int GetDuration() const override;
    int64_t FinishTime() const override;
};

class EnergyTimerTrackerManager : public TimerTrackerManagerOf<EnergyTimerTracker> {
public:
    EnergyTimerTrackerManager() : TimerTrackerManagerOf({TimerType::ENERGY}) {}

    void StartObserving() override;
    void RefreshTimers() override;
    bool GetCurrentAvailableState(TimerType) const override { return false; }
};

class ProducedResourceTimerTrackerManager : public TimerTrackerManagerOf<ProducedResourceTimerTracker> {
public:
    ProducedResourceTimerTrackerManager() : TimerTrackerManagerOf({TimerType::RESOURCE}) {}

    void StartObserving() override;
    void RefreshTimers() override;
    bool GetCurrentAvailableState(TimerType) const override { return false; }
};

} // namespace Pellory
