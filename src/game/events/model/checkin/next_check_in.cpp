/*
 * Turns the status in `CheckInStore` into a countdown and a local notification for the next daily
 * reward. The tracker manager and the notification producer observe the same status independently,
 * and each works out its result again from the whole status.
 */
#include "game/events/model/checkin/next_check_in.h"

#include "foundation/localization/localized_string.h"
#include "game/core/tables/tech_tree_store.h"
#include "runtime/numeric.h"

namespace Pellory {
namespace {

using CheckInStatus = UserCheckInRewardStatusExtension;

const LocalizedString TITLE("Reward Available");
const LocalizedString MESSAGE("Come collect your daily reward!");

} // namespace

int NextCheckInTimerTracker::GetTimeRemaining() const {
    // Rounding up keeps the result above 0 until the time has come: 0.2 seconds left give 1, while
    // -0.2 gives 0 and -1.5 gives -1.
    return HasNextCheckIn() ? CeilToInt(CheckInStatus::GetTimeToNextCheckIn(*model).TotalSeconds()) : 0;
}

void NextCheckInTimerTrackerManager::StartObserving() {
    Watch(CheckInStore::Instance().checkInRewardStatus);
    // Covers a status that is already there when observing starts.
    RefreshTimers();
}

void NextCheckInTimerTrackerManager::RefreshTimers() {
    // A null status leaves the timers as they are.
    if (const Ref<UserCheckInRewardStatus> status = CheckInStore::Instance().checkInRewardStatus.Val())
        UpdateTimerType(TimerType::NEXT_CHECK_IN, {TimedModel{status->trackId, status}});
}

void NextCheckInNotificationProducer::OnStoreSetup() {
    AbstractNotificationProducer::OnStoreSetup();
    observedStore->checkInRewardStatus.Observe({this, &NextCheckInNotificationProducer::ProduceNotifications});
}

void NextCheckInNotificationProducer::ProduceNotifications() {
    const Ref<UserCheckInRewardStatus> status = observedStore->checkInRewardStatus.Val();
    // Without a status, notifications that are already scheduled stay.
    if (!status)
        return;
    // Cancels the notifications for all series of daily rewards except the player's current one.
    for (const int trackId : TechTreeStore::Tables().checkinRewardTracks.Keys()) {
        if (trackId != status->trackId)
            ClearNotification(GetId(NotificationType::NextCheckIn, trackId));
    }
    const int id = GetId(NotificationType::NextCheckIn, status->trackId);
    // A reward that can be collected now needs no reminder, and without a next reward there is no
    // time to schedule one for.
    if (CheckInStatus::CanCheckIn(*status) || !CheckInStatus::HasNextCheckIn(*status))
        ClearNotification(id);
    else
        ProduceNotificationWithServerTimestamp(id, TITLE, MESSAGE, status->nextCheckInTime);
}

} // namespace Pellory
