#include "game/events/model/crisis/crisis_quest_expiry_notification_producer.h"

#include "foundation/localization/localized_string.h"
#include "game/core/stores/time_sync_store.h"
#include "game/story/model/quests/story_quest_instance_extension.h"
#include "game/story/records/story_quest.h"

namespace Pellory {
namespace {

using QuestInstances = StoryQuestInstanceExtension;

const LocalizedString TITLE_FORMAT("{0} expires soon!");
constexpr int secondsOfWarning = 30 * 60;

/// Returns the timestamp at which the player is warned that a crisis quest will end soon. Returns nothing if the quest
/// isn't a crisis, has already ended or never ends.
std::optional<int64_t> CrisisWarningDateOf(const Ref<StoryQuestInstance>& instance) {
    const bool isExpiringCrisis = instance && !QuestInstances::IsEnded(*instance) &&
                                  !QuestInstances::IsEndless(*instance) &&
                                  QuestInstances::GetCurrentStageUIView(*instance) == UIView::CRISIS;
    return isExpiringCrisis ? std::optional(*instance->maximumEndDate - secondsOfWarning) : std::nullopt;
}

} // namespace

void CrisisQuestExpiryNotificationProducer::OnStoreSetup() {
    AbstractNotificationProducer::OnStoreSetup();
    observedStore->storyQuestInstances.ObserveDiff(
        {this, &CrisisQuestExpiryNotificationProducer::ProduceNotifications});
}

void CrisisQuestExpiryNotificationProducer::ProduceNotifications(
    const Dictionary<int64_t, Ref<StoryQuestInstance>>& changed) {
    for (const int64_t instanceId : changed.Keys()) {
        // Don't change this id: it is needed to cancel notifications that an earlier build has scheduled.
        const int notificationId = GetId(NotificationType::CrisisQuestExpiring, instanceId, secondsOfWarning);
        const Ref<StoryQuestInstance> instance = observedStore->storyQuestInstances.Get(instanceId);
        const Ref<StoryQuest> quest = instance ? QuestInstances::GetStoryQuest(*instance) : nullptr;
        const std::optional<int64_t> warningDate = CrisisWarningDateOf(instance);
        if (quest && warningDate && TimeSyncStore::Instance().CurrentServerTimestamp() < *warningDate)
            ProduceNotificationWithServerTimestamp(notificationId, Format(TITLE_FORMAT, quest->title),
                                                   quest->description, *warningDate);
        else
            ClearNotification(notificationId);
    }
}

} // namespace Pellory
