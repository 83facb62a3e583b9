#pragma once

#include "game/core/notifications/abstract_notification_producer.h"
#include "runtime/dictionary.h"

namespace Pellory {

class HeroStore;
struct HeroHealingTimer;

/// For each hero who is being healed, schedules a notification on the phone for the time when the healing ends.
class HeroHealingNotificationProducer : public AbstractNotificationProducer<HeroStore> {
public:
    using AbstractNotificationProducer::AbstractNotificationProducer;

    void OnStoreSetup() override;

private:
    void ProduceNotificationsForHeroHealing(const Dictionary<int64_t, Ref<HeroHealingTimer>>& diff);
};

} // namespace Pellory
