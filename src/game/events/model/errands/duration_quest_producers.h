#pragma once

#include "game/common/toasts/toast_producer.h"
#include "game/core/notifications/abstract_notification_producer.h"
#include "game/events/model/errands/duration_quest_store.h"
#include "game/events/model/errands/duration_quest_timers.h"

namespace Pellory {

/// Announces an errand that finishes while the game is open.
class DurationQuestToastProducer : public AbstractToastProducer {
public:
    void StartProducing() override;
    void StopProducing() override;

private:
    void ObserveTimers();
    void HandleDurationQuestTimerStateChange(TimerState state, const QuestTimerKey& key);
    static void ProduceUserDurationQuestToast(const QuestTimerKey& key);

    DurationQuestTimerObservers timerTrackerObservers;
    /// Until the clock reaches its date, an errand whose timer has finished is observed again with each packet.
    HashSet<QuestTimerKey> announced;
};

/// Schedules a local notification for the end of each running errand.
class DurationQuestNotificationProducer : public AbstractNotificationProducer<DurationQuestStore> {
public:
    using AbstractNotificationProducer::AbstractNotificationProducer;

    void OnStoreSetup() override;

private:
    void ProduceNotifications();
    void ProduceNotificationFor(const UserDurationQuest& quest);

    /// By id. An errand that has left its pool takes its notification with it.
    HashSet<int> scheduled;
};

} // namespace Pellory
