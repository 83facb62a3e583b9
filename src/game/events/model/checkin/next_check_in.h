#pragma once

#include "game/common/timers/abstract_timer_tracker_manager.h"
#include "game/core/notifications/abstract_notification_producer.h"
#include "game/events/model/checkin/check_in_store.h"

namespace Pellory {

/// The wait for the next daily reward, under the id of its track.
class NextCheckInTimerTracker : public TimerTrackerOf<UserCheckInRewardStatus> {
public:
    NextCheckInTimerTracker(int64_t id, Ref<UserCheckInRewardStatus> status)
        : TimerTrackerOf(id, TimerType::NEXT_CHECK_IN, std::move(status), {.hasFinishedState = true}) {}

    /// Rounded up, and negative once the time has passed.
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

/// Keeps a local notification for the moment when the next reward can be collected.
class NextCheckInNotificationProducer : public AbstractNotificationProducer<CheckInStore> {
public:
    using AbstractNotificationProducer::AbstractNotificationProducer;

    void OnStoreSetup() override;

private:
    void ProduceNotifications();
};

} // namespace Pellory
