#pragma once

#include "game/core/notifications/abstract_notification_producer.h"
#include "runtime/dictionary.h"

namespace Pellory {

class RequirementStore;
struct Research;

/// Keeps a local notification scheduled for the end of each running research.
class ResearchNotificationProducer : public AbstractNotificationProducer<RequirementStore> {
public:
    using AbstractNotificationProducer::AbstractNotificationProducer;

    void OnStoreSetup() override;

private:
    void ProduceNotificationsForResearch(const Dictionary<int64_t, Ref<Research>>& diff);
};

} // namespace Pellory
