#pragma once

#include "game/common/timers/abstract_timer_tracker_manager.h"
#include "game/core/notifications/abstract_notification_producer.h"
#include "game/events/model/checkin/check_in_store.h"

namespace Pellory {

/// Counts down to the next daily reward. The tracker's id is the id of the `CheckInRewardTrack`.
class NextCheckInTimerTracker : public TimerTrackerOf<UserCheckInRewardStatus> {
public:
    NextCheckInTimerTracker(int64_t id, Ref<UserCheckInRewardStatus> status)
        : TimerTrackerOf(id, TimerType::NEXT_CHECK_IN, std::move(status), {.hasFinishedState = true}) {}

    /// Returns the time until the next daily reward, in seconds, rounded up. The result is negative if the reward is
    /// overdue, and 0 if there is no next reward.
    int GetTimeRemaining() const override;
    int GetDuration() const override { return GetTimeRemaining(); }
    int64_t FinishTime() const override { return HasNextCheckIn() ? model->nextCheckInTime : 0; }
    bool IsStarted() const override { return true; }

private:
    bool HasNextCheckIn() const { return model && UserCheckInRewardStatusExtension::HasNextCheckIn(*model); }
};

class NextCheckInTimerTrackerManager : public TimerTrackerManagerOf<NextCheckInTimerTracker> {
public:
    NextCheckInTimerTrackerManager() : TimerTrackerManagerOf({TimerType::NEXT_CHECK_IN}) {}

    void StartObserving() override;
    void RefreshTimers() override;
    bool GetCurrentAvailableState(TimerType) const override { return false; }
};

/// Keeps a local notification scheduled for the time when the next daily reward can be collected.
class NextCheckInNotificationProducer : public AbstractNotificationProducer<CheckInStore> {
public:
    using AbstractNotificationProducer::AbstractNotificationProducer;

    void OnStoreSetup() override;

private:
    void ProduceNotifications();
};

} // namespace Pellory
