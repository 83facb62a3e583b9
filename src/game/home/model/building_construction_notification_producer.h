#pragma once

#include "game/core/notifications/abstract_notification_producer.h"
#include "game/home/model/city_store.h"

namespace Pellory {

/// Schedules a local notification for each running construction. It appears when the player can complete the
/// construction.
class BuildingConstructionNotificationProducer : public AbstractNotificationProducer<CityStore> {
public:
    using AbstractNotificationProducer::AbstractNotificationProducer;

    void OnStoreSetup() override;

private:
    void ProduceNotificationsForBuildingConstruction(const Dictionary<int64_t, Ref<Construction>>& changes);
};

} // namespace Pellory
