#pragma once

#include "game/core/notifications/abstract_notification_producer.h"
#include "runtime/dictionary.h"

namespace Pellory {

class HeroStore;
struct HeroHealingTimer;

/// Keeps a local notification scheduled for the end of each running heal.
class HeroHealingNotificationProducer : public AbstractNotificationProducer<HeroStore> {
public:
    using AbstractNotificationProducer::AbstractNotificationProducer;

    void OnStoreSetup() override;

private:
    void ProduceNotificationsForHeroHealing(const Dictionary<int64_t, Ref<HeroHealingTimer>>& diff);
};

} // namespace Pellory
