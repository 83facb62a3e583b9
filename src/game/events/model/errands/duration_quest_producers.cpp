/*
 * Tells the player about finished errands in two ways: with a toast when an observed timer ends,
 * and with a notification scheduled for the completion date. Both producers react to
 * `durationQuestPacket`. The toast producer hands the errands to `DurationQuestTimerObservers` and
 * waits for a finished timer. The notification producer goes through the store's two dictionaries
 * instead and compares the ids it needs now with the previous ones, so it relies on the store
 * filling these dictionaries before it sets the packet.
 */
#include "game/events/model/errands/duration_quest_producers.h"

#include "foundation/localization/localized_string.h"
#include "game/common/toasts/pellory_toast_manager.h"
#include "game/events/model/errands/duration_quest_store_utils.h"
#include "game/events/model/errands/user_duration_quest_extension.h"

namespace Pellory {
namespace {

const LocalizedString DURATION_QUEST_TITLE("Errand Complete!");
const LocalizedString
    DURATION_QUEST_TOAST_MESSAGE("{0} - checked off the list. Don't forget to collect your hard earned rewards!");
const LocalizedString
    DURATION_QUEST_NOTIFICATION_BODY("{0} is checked off your todo list. Be sure to collect your hard-earned rewards!");
const LocalizedString DEFAULT_DURATION_QUEST_TITLE("Another errand");

// Uses the default title if the quest data is missing or its title is empty, so that `{0}` in the
// messages isn't left blank.
std::string TitleOf(const UserDurationQuest& quest) {
    return quest.quest && !quest.quest->title.empty() ? quest.quest->title : DEFAULT_DURATION_QUEST_TITLE.ToString();
}

} // namespace

void DurationQuestToastProducer::StartProducing() {
    observations.Observe(DurationQuestStore::Instance().durationQuestPacket,
                         {this, &DurationQuestToastProducer::ObserveTimers});
}

void DurationQuestToastProducer::StopProducing() {
    AbstractToastProducer::StopProducing();
    // `announcedErrands` is kept, so after a restart of the producer, an errand that was announced
    // before gets no second toast.
    timerTrackerObservers.CleanupDurationQuestTimerObservers();
}

void DurationQuestToastProducer::ObserveTimers() {
    const Ref<DurationQuestPacket> packet = DurationQuestStore::Instance().durationQuestPacket.Val();
    for (const DurationQuestList& quests : {packet->cityQuests, packet->clanQuests}) {
        timerTrackerObservers.ObserveOngoingDurationQuestTimerState(
            quests, {this, &DurationQuestToastProducer::HandleDurationQuestTimerStateChange});
    }
}

void DurationQuestToastProducer::HandleDurationQuestTimerStateChange(TimerState state, const QuestTimerKey& key) {
    if (state != TimerState::STATE_FINISHED)
        return;
    // Records the key before the errand is looked up, so each key gets a single attempt, even if
    // the errand is no longer found.
    const bool isNew = announcedErrands.Add(key);
    if (isNew)
        ProduceUserDurationQuestToast(key);
}

void DurationQuestToastProducer::ProduceUserDurationQuestToast(const QuestTimerKey& key) {
    const Ref<UserDurationQuest> quest = DurationQuestStoreUtils::GetUserDurationQuest(key.questType, key.id);
    if (!quest)
        return;
    // The toast is outdated when the player has collected the rewards. The store no longer contains the errand then.
    const auto isCollected = [key] { return !DurationQuestStoreUtils::GetUserDurationQuest(key.questType, key.id); };
    PelloryToastManager::Instance().Enqueue(
        ToastType::DurationQuestReadyToCollect,
        {{"message", Format(DURATION_QUEST_TOAST_MESSAGE, TitleOf(*quest))}, {"title", DURATION_QUEST_TITLE}},
        isCollected);
}

void DurationQuestNotificationProducer::OnStoreSetup() {
    AbstractNotificationProducer::OnStoreSetup();
    observedStore->durationQuestPacket.Observe({this, &DurationQuestNotificationProducer::ProduceNotifications});
}

void DurationQuestNotificationProducer::ProduceNotifications() {
    // `ProduceNotificationFor` adds the ids of the notifications that are needed now.
    const HashSet<int> previousIds = std::exchange(scheduledIds, {});
    for (const auto& [id, quest] : observedStore->cityQuestMap)
        ProduceNotificationFor(*quest);
    for (const auto& [id, quest] : observedStore->clanQuestMap)
        ProduceNotificationFor(*quest);
    // With the previous ids 7 and 9 and the new ids 9 and 12, only 7 is cleared. An errand that
    // has completed since the last packet also drops out here, because `ProduceNotificationFor`
    // skips it.
    for (const int id : previousIds) {
        if (!scheduledIds.Contains(id))
            ClearNotification(id);
    }
}

void DurationQuestNotificationProducer::ProduceNotificationFor(const UserDurationQuest& quest) {
    // A completed errand also counts as ongoing until the player has collected it.
    if (!UserDurationQuestExtension::IsOngoing(quest) || !quest.completionDate ||
        UserDurationQuestExtension::IsCompleted(quest))
        return;
    // The same errand has to get the same id in every run, or `ProduceNotifications` would take it
    // for a new one and clear the old id.
    const int id = GetId(NotificationType::DurationQuestComplete, quest.questType, quest.id);
    scheduledIds.Add(id);
    ProduceNotificationWithServerTimestamp(
        id, DURATION_QUEST_TITLE, Format(DURATION_QUEST_NOTIFICATION_BODY, TitleOf(quest)), *quest.completionDate);
}

} // namespace Pellory
