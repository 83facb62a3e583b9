#pragma once

#include "game/core/notifications/abstract_notification_producer.h"
#include "runtime/dictionary.h"

namespace Pellory {

class RequirementStore;
struct Research;

/// Schedules local notifications that tell the player when the running researches end.
class ResearchNotificationProducer : public AbstractNotificationProducer<RequirementStore> {
public:
    using AbstractNotificationProducer::AbstractNotificationProducer;

    void OnStoreSetup() override;

private:
    void ProduceNotificationsForResearch(const Dictionary<int64_t, Ref<Research>>& diff);
};

} // namespace Pellory
