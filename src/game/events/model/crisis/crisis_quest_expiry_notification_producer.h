#pragma once

#include "game/core/notifications/abstract_notification_producer.h"
#include "game/story/model/quests/story_quest_store.h"

namespace Pellory {

/// Warns the player, by a local notification, of a crisis that is about to run out.
class CrisisQuestExpiryNotificationProducer final : public AbstractNotificationProducer<StoryQuestStore> {
public:
    using AbstractNotificationProducer::AbstractNotificationProducer;

    void OnStoreSetup() override;

private:
    /// Takes the rows that have changed, as they were.
    void ProduceNotifications(const Dictionary<int64_t, Ref<StoryQuestInstance>>& changed);
};

} // namespace Pellory
