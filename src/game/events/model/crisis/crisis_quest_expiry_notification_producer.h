#pragma once

#include "game/core/notifications/abstract_notification_producer.h"
#include "game/story/model/quests/story_quest_store.h"

namespace Pellory {

/// Schedules a local notification that warns the player half an hour before a crisis quest ends.
class CrisisQuestExpiryNotificationProducer final : public AbstractNotificationProducer<StoryQuestStore> {
public:
    using AbstractNotificationProducer::AbstractNotificationProducer;

    void OnStoreSetup() override;

private:
    /// Updates the notifications of the changed quests. `changed` maps the ids of their instances to the previous
    /// records.
    void ProduceNotifications(const Dictionary<int64_t, Ref<StoryQuestInstance>>& changed);
};

} // namespace Pellory
