#pragma once

#include "game/common/toasts/toast_producer.h"
#include "game/core/notifications/abstract_notification_producer.h"
#include "game/events/model/errands/duration_quest_store.h"
#include "game/events/model/errands/duration_quest_timers.h"

namespace Pellory {

/// Shows a toast when an errand finishes while the game is open.
class DurationQuestToastProducer : public AbstractToastProducer {
public:
    void StartProducing() override;
    void StopProducing() override;

private:
    void ObserveTimers();
    void HandleDurationQuestTimerStateChange(TimerState state, const QuestTimerKey& key);
    static void ProduceUserDurationQuestToast(const QuestTimerKey& key);

    DurationQuestTimerObservers timerTrackerObservers;
    /// The errands for which a toast was already shown. Their timers may be observed again after an answer, but must
    /// not cause a second toast.
    HashSet<QuestTimerKey> announcedErrands;
};

/// Schedules a local notification for the end of each running errand.
class DurationQuestNotificationProducer : public AbstractNotificationProducer<DurationQuestStore> {
public:
    using AbstractNotificationProducer::AbstractNotificationProducer;

    void OnStoreSetup() override;

private:
    void ProduceNotifications();
    void ProduceNotificationFor(const UserDurationQuest& quest);

    /// The ids of the scheduled notifications. A notification is cancelled when its errand is no longer running.
    HashSet<int> scheduledIds;
};

} // namespace Pellory
