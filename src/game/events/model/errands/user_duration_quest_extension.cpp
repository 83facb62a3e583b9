/*
 * Works out from an errand's dates and the store's slots whether it is over or can be started,
 * finds its countdown and defines the order in which errands are sorted.
 */
#include "game/events/model/errands/user_duration_quest_extension.h"

#include "game/common/timers/timer_tracking_controller.h"
#include "game/core/stores/time_sync_store.h"
#include "game/events/model/errands/duration_quest_store_utils.h"
#include "game/events/model/errands/duration_quest_timers.h"
#include "runtime/sort.h"

namespace Pellory {

bool UserDurationQuestExtension::IsCompleted(const UserDurationQuest& quest) {
    // At exactly the completion date, the remaining time is zero and the errand counts as
    // completed.
    return quest.completionDate && TimeSyncStore::Instance().TimeRemained(*quest.completionDate) <= TimeSpan::Zero();
}

bool UserDurationQuestExtension::CanStart(const UserDurationQuest& quest) {
    // A completed errand occupies its slot until it is collected. With 2 slots, one running errand
    // and one uncollected errand, no other can start.
    return !IsStarted(quest) && DurationQuestStoreUtils::GetRemainingSlots(quest.questType) > 0;
}

Ref<DurationQuestActiveTimerTracker> UserDurationQuestExtension::GetTimerTracker(const UserDurationQuest& quest) {
    const bool isCity = quest.questType == QuestType::CITY_DURATION_QUEST;
    if (!isCity && quest.questType != QuestType::CLAN_DURATION_QUEST)
        return nullptr;
    const TimerType timerType =
        isCity ? TimerType::QUESTING_CITY_DURATION_QUEST_ACTIVE : TimerType::QUESTING_CLAN_DURATION_QUEST_ACTIVE;
    return TimerTrackingController::Instance().GetTracker(timerType, quest.id).As<DurationQuestActiveTimerTracker>();
}

// Suppose that one errand is completed, two end at 500 and 900, and two with the ranks 1 and 2
// haven't started. They are then sorted in exactly this order.
int UserDurationQuestExtension::Comparer(const Ref<UserDurationQuest>& a, const Ref<UserDurationQuest>& b) {
    if (IsCompleted(*a) != IsCompleted(*b))
        return IsCompleted(*a) ? -1 : 1;
    // Errands have this date as soon as they start, so those that haven't started come last.
    if (a->completionDate != b->completionDate)
        return Compare(a->completionDate.value_or(INT64_MAX), b->completionDate.value_or(INT64_MAX));
    if (a->sortRank != b->sortRank)
        return Compare(a->sortRank.value_or(0), b->sortRank.value_or(0));
    return Compare(a->id, b->id);
}

} // namespace Pellory
